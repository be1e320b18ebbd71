/**
 * Builds a group's default avatar as SVG text by laying one of the motifs over one of the
 * gradients. Both are chosen from the group's number by remainder, so nothing is random or stored,
 * and the same number gives the same picture. Changing the length or order of either list
 * therefore changes the avatars that existing groups show. Each pair runs from the color at the
 * top to the one at the bottom.
 */
const backgrounds = [
  ['#ffb26b', '#f0607f'],
  ['#7fd3d8', '#3b86c4'],
  ['#8f7bea', '#4a3a9c'],
  ['#ffd98a', '#f59a4a'],
  ['#a8e0b4', '#3f9c86'],
  ['#f7a8c4', '#b85a9e'],
  ['#4a5aa0', '#1f2550'],
] as const

/**
 * Shared by several motifs. They are inserted when the module loads, so both constants must stand
 * above the list.
 */
const white = '#fdf7ec'
const sun = '#ffe9b8'

/**
 * Each motif is a fragment without an svg element of its own, drawn for a box of 96 by 96. Shapes
 * may reach past the box, as the mountains do at x = -4, because the outer svg cuts them off at
 * its edge.
 */
const motifs = [
  // Mountains
  `<circle cx="68" cy="28" r="11" fill="${sun}"/><path d="M-4 96l34-52 20 28 14-18 36 42z" fill="#3c3f86"/><path d="M30 44l-11 17 7-3 5 5 5-6 5 3z" fill="${white}"/>`,
  // A balloon
  `<path d="M48 12c17 0 27 12 27 25 0 14-14 24-20 32H41c-6-8-20-18-20-32 0-13 10-25 27-25z" fill="#ee5f5f"/><path d="M48 12c8 0 12 12 12 25 0 14-5 24-7 32H43c-2-8-7-18-7-32 0-13 4-25 12-25z" fill="${sun}"/><path d="M42 69l1 8M54 69l-1 8" stroke="#6d4128" stroke-width="2"/><rect x="41" y="76" width="14" height="10" rx="2.5" fill="#8a5636"/>`,
  // A sailing boat
  `<circle cx="26" cy="26" r="9" fill="${sun}"/><path d="M50 14v48h26c-2-22-12-38-26-48z" fill="${white}"/><path d="M45 24v38H24c3-16 10-29 21-38z" fill="#ffd774"/><path d="M16 66h64l-9 14H26z" fill="#c94f4f"/><path d="M0 80q12-6 24 0t24 0 24 0 24 0v20H0z" fill="#2f4f8f"/>`,
  // A cup
  `<path d="M38 30q-6-7 0-14M54 30q-6-7 0-14" fill="none" stroke="${white}" stroke-width="4" stroke-linecap="round"/><path d="M66 46h6q10 0 10 10t-12 10h-6" fill="none" stroke="${white}" stroke-width="6"/><path d="M22 38h46v26q0 16-16 16H38q-16 0-16-16z" fill="${white}"/><path d="M22 50h46v9H22z" fill="#4b6fb3"/>`,
  // A plant
  `<g fill="#2f8f6b"><path d="M48 58C30 56 20 44 20 26c18 2 28 14 28 32z"/><path d="M48 58c0-20 10-32 28-34 0 20-10 32-28 34z" fill="#49b587"/><path d="M48 60c-8-14-8-30 0-46 8 16 8 32 0 46z" fill="#7fd39f"/></g><path d="M30 58h36l-5 26H35z" fill="#e07a4f"/><path d="M27 56h42v8H27z" fill="#c9603a"/>`,
  // A tent
  `<path d="M74 11a9 9 0 1 0 9 12 9.5 9.5 0 0 1-9-12z" fill="#f6efcf"/><path d="M0 76h96v20H0z" fill="#2f6b5a"/><path d="M48 26L14 80h68z" fill="#ffb84f"/><path d="M48 26L82 80H48z" fill="#f0913a"/><path d="M48 44L36 80h24z" fill="#4a2b28"/>`,
  // A guitar
  `<g transform="rotate(38 48 48)"><rect x="44.5" y="2" width="7" height="48" fill="#6d4128"/><rect x="42" y="-4" width="12" height="11" rx="2" fill="#4a2b28"/><path d="M48 42c9 0 13 5 12 11-1 4 6 7 6 16 0 10-8 16-18 16s-18-6-18-16c0-9 7-12 6-16-1-6 3-11 12-11z" fill="#f0a04b"/><circle cx="48" cy="60" r="6" fill="#4a2b28"/><path d="M46 4v70M50 4v70" stroke="${white}" stroke-width="1"/><path d="M40 75h16" stroke="#4a2b28" stroke-width="3"/></g>`,
  // A cake
  `<path d="M48 17q5 6 0 11-5-5 0-11z" fill="#ffd774"/><path d="M48 28v12" stroke="${white}" stroke-width="4"/><path d="M26 40h44v18H26z" fill="${white}"/><path d="M26 40h44v6q-5 8-11 0-5 8-11 0-6 8-11 0-6 8-11 0z" fill="#ee6f8e"/><path d="M16 58h64v22H16z" fill="#f7dcc4"/><path d="M16 58h64v6q-8 9-16 0-8 9-16 0-8 9-16 0-8 9-16 0z" fill="#ee6f8e"/><path d="M10 80h76" stroke="${white}" stroke-width="5" stroke-linecap="round"/>`,
  // A bicycle
  `<g fill="none" stroke="${white}" stroke-width="4.5" stroke-linecap="round" stroke-linejoin="round"><circle cx="26" cy="62" r="15"/><circle cx="70" cy="62" r="15"/></g><path d="M26 62l12-25h23L48 62zM38 37l10 25M70 62L59 28h8M33 35h10" fill="none" stroke="#2b2f62" stroke-width="4.5" stroke-linecap="round" stroke-linejoin="round"/>`,
  // A rocket
  `<g fill="${white}"><circle cx="18" cy="24" r="2"/><circle cx="78" cy="34" r="2.4"/><circle cx="24" cy="66" r="1.8"/><circle cx="74" cy="74" r="1.8"/></g><path d="M40 68h16l-8 20z" fill="#ffb84f"/><path d="M34 46L22 66l14-2zM62 46l12 20-14-2z" fill="#ee5f5f"/><path d="M48 8c12 12 16 34 11 60H37c-5-26-1-48 11-60z" fill="${white}"/><circle cx="48" cy="38" r="7" fill="#4b8fd0" stroke="#2b2f62" stroke-width="3"/>`,
  // A cat
  `<path d="M26 18l16 12h12l16-12 3 34c0 16-11 26-25 26S23 68 23 52z" fill="#4a3f5c"/><path d="M30 26l8 7-8 6zM66 26l-8 7 8 6z" fill="#ee8fa6"/><g fill="#ffd774"><circle cx="38" cy="50" r="5"/><circle cx="58" cy="50" r="5"/></g><path d="M38 46v8M58 46v8" stroke="#1c1730" stroke-width="2.6"/><path d="M45 59h6l-3 4z" fill="#ee8fa6"/><path d="M48 63q-4 5-8 1M48 63q4 5 8 1M30 60l-13-3M30 65l-12 3M66 60l13-3M66 65l12 3" fill="none" stroke="${white}" stroke-width="1.8" stroke-linecap="round"/>`,
  // An ice cream
  `<path d="M32 48h32L48 90z" fill="#e0a052"/><path d="M38 48l14 31M58 48L44 79" stroke="#b87a36" stroke-width="2"/><circle cx="37" cy="40" r="13" fill="#f7b8cc"/><circle cx="59" cy="40" r="13" fill="#a8e0c4"/><circle cx="48" cy="26" r="14" fill="${white}"/><circle cx="52" cy="10" r="4.5" fill="#d8394f"/>`,
]

/**
 * Must stay in step with the emblem route that parses this path, which takes one to nine digits.
 */
export const defaultGroupAvatarUrl = (index: number) => `/files/emblems/${index}.svg`

/** Draws an avatar for groups without an image. Consecutive numbers get different ones. */
export function drawDefaultGroupAvatar(index: number): string {
  // The lists have 7 and 12 entries, which share no factor, so 84 numbers pass before a
  // combination repeats. Number 15 gets gradient 1 and motif 3, the cup; number 84 looks like
  // number 0 again. With 8 gradients, it would repeat after 24. The index must be a whole number
  // of at least 0: for -1 the remainder is -1, no entry is found, and destructuring throws.
  const [light, dark] = backgrounds[index % backgrounds.length]!
  // The gradient id g is the same in every drawing. That works as long as each is loaded as an
  // image of its own; several inlined into one page would share an id.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
<defs><linearGradient id="g" x1="0" y1="0" x2="0.4" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>
<rect width="96" height="96" fill="url(#g)"/>
${motifs[index % motifs.length]}
</svg>`
}
