/*
 * Draws a face as SVG text by picking a background, skin, hairstyle, hair color, clothes, mouth
 * and accessory from fixed lists. The picks share one generator seeded with the id, so each
 * depends on its place in the sequence. Adding an entry to a list, or moving a pick, can change
 * the faces of existing users. Together the lists allow 405,000 different faces.
 */
import { pickRandom, seededRandom } from '../assistant/pictures/seededRandom'

interface Hair {
  /** Drawn behind the head. `front` covers the forehead. */
  back?: string
  /**
   * Drawn after the eyes and mouth, so its shape must leave them free.
   */
  front: string
}

/**
 * Has no fill, like the circles below: the group around the hair supplies the color, so one shape
 * works with every hair color.
 */
const path = (d: string) => `<path d="${d}"/>`
const circles = (...shapes: [x: number, y: number, radius: number][]) =>
  shapes.map(([x, y, radius]) => `<circle cx="${x}" cy="${y}" r="${radius}"/>`).join('')

/**
 * Used by two hairstyles that differ in what is behind the head: a bun and a ponytail.
 */
const partedHair = path('M30 46c-3-19 6-28 18-28s21 9 18 28c-2-9-6-14-10-16-8 3-19 3-23 6-2 3-3 6-3 10z')
const hairstyles: Hair[] = [
  {
    back: path('M24 78V42c0-18 10-28 24-28s24 10 24 28v36z'),
    front: path('M30 44c-1-18 8-25 18-25s19 7 18 25c-4-8-10-12-14-15-5 6-14 11-22 15z'),
  },
  { front: path('M30 42c-3-16 6-27 19-27 12 0 20 9 17 27-2-7-4-11-7-12-8 2-17 2-23-1-3 3-5 7-6 13z') },
  { back: circles([48, 14, 10]), front: partedHair },
  {
    back: path('M25 62V40c0-16 10-26 23-26s23 10 23 26v22q-7 6-14 2H39q-7 4-14-2z'),
    front: path('M30 43c-1-16 7-24 18-24s19 8 18 24c-1-5-2-8-4-10q-14 3-28 0c-2 2-3 5-4 10z'),
  },
  {
    back: circles([29, 44, 7], [29, 32, 9], [37, 21, 9], [48, 17, 9], [59, 21, 9], [67, 32, 9], [67, 44, 7]),
    front: circles([37, 28, 6], [44, 24, 6], [52, 24, 6], [59, 28, 6]),
  },
  {
    back: circles([48, 35, 28]),
    front: path('M31 41c-1-14 7-20 17-20s18 6 17 20c-3-7-8-10-17-10s-14 3-17 10z'),
  },
  { front: path('M31 41c-2-15 6-23 17-23s19 8 17 23c-1-6-2-9-5-11q-12-4-24 0c-3 2-4 5-5 11z') },
  {
    front: path(
      'M30 43c-5-13-2-22 7-24 8-8 25-6 29 4 3 6 2 13 0 20-2-6-4-10-7-12-9 1-16-1-20-5-3 4-7 8-9 17z',
    ),
  },
  { back: path('M60 20c15-4 23 9 19 26-2 9-6 13-11 14 5-11 2-22-8-29z'), front: partedHair },
  {
    back: path(
      'M26 70c-5-8 1-12-1-20-3-20 7-36 23-36s26 16 23 36c-2 8 4 12-1 20-6 6-12 4-14-2H40c-2 6-8 8-14 2z',
    ),
    front: path('M30 45c-2-18 7-26 18-26s20 8 18 26c-6-5-15-9-20-18-3 8-10 13-16 18z'),
  },
]

/**
 * Top and bottom color of the gradient.
 */
const backgrounds = [
  ['#ffc9a3', '#f58a7a'],
  ['#a9d6ff', '#5b8fe0'],
  ['#d6c3ff', '#9a78e8'],
  ['#b5f0dc', '#4fb5a4'],
  ['#ffe29a', '#f5a54a'],
  ['#ffc4d6', '#e8739a'],
  ['#c9ecf7', '#58aecb'],
  ['#dcecb0', '#8dbb5b'],
  ['#c5cbf5', '#6a70cf'],
  ['#f3d9c2', '#c98f6c'],
] as const
/**
 * Part of the choice for the four lighter skin tones; the two darkest list their colors one by
 * one.
 */
const dark = ['#241c1c', '#4a2b28', '#6d4128']
const [fair, red, ink] = [['#a3592f', '#d98a3d', '#e9c27a'], '#b5485d', '#3a3160']
/** Each skin tone with the hair colors that contrast with it. */
const skinTones: [skin: string, hairs: string[]][] = [
  ['#f7dcc4', [...dark, ...fair, red]],
  ['#f3c6a5', [...dark, ...fair, red]],
  ['#e2ab82', [...dark, '#a3592f', red, ink]],
  ['#c98f66', [...dark, red, ink]],
  ['#a06a45', ['#241c1c', '#4a2b28', ink]],
  ['#7b4d33', ['#241c1c', ink]],
]
const clothes = [
  '#5b57c9',
  '#f2f0e6',
  '#2f9c8f',
  '#e8684f',
  '#2b3a67',
  '#f0b53f',
  '#d0587e',
  '#4f7d4a',
  '#3f8fc4',
]

/**
 * Sets no stroke color, because the group around the mouth in the drawing does.
 */
const mouth = (d: string) => `<path d="${d}" fill="none" stroke-width="2" stroke-linecap="round"/>`
const mouths = [
  mouth('M42 54q6 5 12 0'),
  mouth('M43 55q5 4 11-1'),
  '<path d="M41 53h14q-2 7-7 7t-7-7z" fill="#fff" stroke-width="1.6" stroke-linejoin="round"/>',
]

/**
 * The fill of none keeps the eyes visible through the lenses.
 */
const glasses = (shapes: string) => `<g fill="none" stroke="#3a3350" stroke-width="1.8">${shapes}</g>`
/** Includes empty entries, so that half of the faces have none. */
const accessories = [
  ...['', '', '', ''],
  glasses('<circle cx="41" cy="45" r="5.6"/><circle cx="55" cy="45" r="5.6"/><path d="M46.6 45h2.8"/>'),
  glasses(
    '<rect x="34.6" y="41" width="11.4" height="8.4" rx="2.4"/><rect x="50" y="41" width="11.4" height="8.4" rx="2.4"/><path d="M46 44h4"/>',
  ),
  '<g fill="#e8684f" fill-opacity=".28"><circle cx="36.5" cy="51" r="3.4"/><circle cx="59.5" cy="51" r="3.4"/></g>',
  '<g fill="#7a3d22" fill-opacity=".5"><circle cx="37" cy="50" r=".9"/><circle cx="40" cy="51.6" r=".9"/><circle cx="56" cy="51.6" r=".9"/><circle cx="59" cy="50" r=".9"/></g>',
]

/**
 * The route behind this path accepts ids of ten digits.
 */
export const defaultUserAvatarUrl = (id: string) => `/files/faces/${id}.svg`

/** Draws a face that is always the same for an id, and almost unique. */
export function drawDefaultUserAvatar(id: string): string {
  // From here on, the order of the picks is part of the result, including those inside the
  // template, which run from top to bottom: clothes, mouth, accessory.
  const random = seededRandom(`face ${id}`)
  const [top, bottom] = pickRandom(backgrounds, random)
  const [skin, hairColors] = pickRandom(skinTones, random)
  const { back = '', front } = pickRandom(hairstyles, random)
  // The skin has to be picked first, since it brings the list of hair colors that go with it.
  const hair = pickRandom(hairColors, random)
  // Later elements cover earlier ones. The back hair comes first, so that shoulders, neck and head
  // hide its middle. The front hair lies over the forehead, and glasses lie over everything. The
  // second neck path has no fill, which means black in SVG, and its low opacity makes it the
  // shadow under the chin.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
<defs><linearGradient id="g" x1="0" y1="0" x2="0.4" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient></defs>
<rect width="96" height="96" fill="url(#g)"/>
<g fill="${hair}">${back}</g>
<path d="M14 100c0-22 14-30 34-30s34 8 34 30z" fill="${pickRandom(clothes, random)}"/>
<path d="M40 58h16v14q-8 8-16 0z" fill="${skin}"/><path d="M40 64q8 6 16 0v5q-8 6-16 0z" fill-opacity=".12"/>
<ellipse cx="48" cy="44" rx="17" ry="20" fill="${skin}"/>
<g fill="#2a2440"><circle cx="41" cy="45" r="2"/><circle cx="55" cy="45" r="2"/></g>
<g stroke="#2a2440">${pickRandom(mouths, random)}</g>
<g fill="${hair}">${front}</g>
${pickRandom(accessories, random)}
</svg>`
}
