/*
 * Draws the places where stories are set, each as a string of SVG elements. A drawing takes
 * colors, random numbers, the time and ready-made parts such as sky or water from the canvas, and
 * joins its layers from back to front, so the order in each returned array decides what covers
 * what. Some places are taken over unchanged from the shared scenes; the others are drawn here,
 * mostly around x = 600. The ship, the street and the lighthouse also read the canvas's time,
 * which makes them move in films.
 */
import { mixColors } from '../../backend/assistant/pictures/Palette'
import { canvasHeight, canvasWidth, type SceneCanvas } from '../../backend/assistant/pictures/SceneCanvas'
import { scenes } from '../../backend/assistant/pictures/scenes'

/** Where the stories are set. Keep everything important in the middle, because phones crop the sides. */
export const drawLocation = {
  mountains: scenes.mountains,
  city: scenes.city,
  train: scenes.train,
  northernLights: scenes.northernLights,
  road: scenes.road,
  plants: scenes.plants,

  // The same tower with its lamp out: no beams, no glow and a dull window.
  darkLighthouse: (c: SceneCanvas): string => drawLighthouse(c, false),
  lighthouse: (c: SceneCanvas): string => drawLighthouse(c),

  cave(c: SceneCanvas): string {
    const { lamp = '#ffcf87', land } = c.palette
    // A wall of rock with a hole, through which the layers drawn before it remain visible. The
    // outline covers the whole canvas, and "evenodd" leaves out the inner shape. Without the
    // wobble, scale 360 gives a hole from about x 341 to 859 and y 40 to 760.
    const rock = (scale: number, color: string) => {
      const points = c.repeat(40, (i) => {
        const angle = (i / 40) * Math.PI * 2
        // The sine and the random part together move a point by at most 14% of the scale, in or
        // out, which makes the edge jagged.
        const radius = scale * (1 + 0.09 * Math.sin(i * 2.3) + c.randomBetween(-0.05, 0.05))
        return `${600 + Math.cos(angle) * radius * 0.72} ${400 + Math.sin(angle) * radius}`
      })
      return `<path fill-rule="evenodd" d="M0 0H${canvasWidth}V${canvasHeight}H0ZM${points.join('L')}Z" fill="${color}"/>`
    }
    // Tips hang at y 130 to 240. The wall drawn right after them hides their flat upper ends, so
    // they seem to grow from the edge of the hole.
    const stalactites = c.repeat(16, () => {
      const [x, length] = [c.randomBetween(330, 870), c.randomBetween(40, 150)]
      return `M${x - 14} 0L${x} ${90 + length}L${x + 16} 0Z`
    })
    // The lamp's glow comes before the lamp, so that the lamp stays crisp. The last wall has the
    // widest hole and only darkens the outer rim.
    return [
      c.gradientRect(0, 0, canvasWidth, canvasHeight, [
        [mixColors(c.palette.water, '#000010', 0.5)],
        [c.palette.water],
        [land],
      ]),
      c.glow(600, 420, 420, c.palette.sky[1], 0.55),
      rock(430, c.colorAtDistance(0.32)),
      `<path d="${stalactites.join('')}" fill="${c.colorAtDistance(0.2)}"/>`,
      rock(360, c.colorAtDistance(0.2)),
      c.water(600, 600),
      `<path d="M430 640Q520 590 640 600T800 650V${canvasHeight}H400Z" fill="${c.colorAtDistance(0.05)}"/>`,
      c.glow(560, 560, 190, lamp, 0.9),
      `<path d="M548 602v-30a12 12 0 0 1 24 0v30Z" fill="${lamp}"/><path d="M544 572h32l-16-18ZM544 600h32v8h-32Z" fill="${land}"/>`,
      rock(470, mixColors(land, '#000010', 0.4)),
    ].join('')
  },

  ship(c: SceneCanvas): string {
    const { lamp = '#fff0c0', land } = c.palette
    // Swings between -6 and -2 degrees, so the ship always leans to the same side. One swing takes
    // about 4.8 s.
    const sway = Math.sin(c.time * 1.3) * 2 - 4
    // Even numbers form the upper row and odd ones the lower. The positions are relative to the
    // ship, whose group moves and tilts them along with the hull.
    const windows = c.repeat(
      12,
      (i) =>
        `<rect x="${-150 + i * 26}" y="${i % 2 ? -12 : -34}" width="11" height="9" rx="3" fill="${lamp}"/>`,
    )
    // The absolute sine gives round humps that rise up to `size` above y and meet in sharp dips. A
    // hump is about 9.7 times as wide as it is high. The time shifts the row to the left, and
    // adding y to the phase keeps the rows from lining up.
    const wave = (y: number, size: number, color: string) =>
      c.fillBelow(
        (x) => y - Math.abs(Math.sin(x / (size * 3.1) + c.time + y)) * size,
        color,
        mixColors(color, land, 0.6),
      )
    // One wave lies behind the ship and two in front, which hide the bottom of the hull so that it
    // sits in the water.
    return [
      c.sky(600),
      c.sun(760, 170, 30),
      c.clouds(12, 230, 170),
      wave(520, 34, c.colorAtDistance(0.45, c.palette.water)),
      `<g transform="translate(600 540) rotate(${sway})">${c.glow(0, -60, 260, lamp, 0.35)}
      <path d="M-220-60H250Q230 20 170 60H-170Q-210 20-220-60Z" fill="${c.colorAtDistance(0.08)}"/>
      <path d="M-130-60v-52H130v52ZM-80-112v-44H70v44Z" fill="${c.colorAtDistance(0.2, '#e9dcd0')}"/>
      <path d="M-30-156l6-90h52l4 90Z" fill="${c.palette.accent}"/><path d="M-25-226h54v-18h-54Z" fill="${land}"/>
      <path d="M150-60V-210M-170-60V-190" stroke="${land}" stroke-width="6"/>${windows.join('')}
      ${c.glow(150, -212, 40, lamp)}</g>`,
      wave(610, 46, c.colorAtDistance(0.2, c.palette.water)),
      wave(700, 56, c.colorAtDistance(0.05, c.palette.water)),
    ].join('')
  },

  forest(c: SceneCanvas): string {
    // Rows run from the farthest, 0, to the nearest, 4: the ground moves down from 560 to 768, and
    // there are fewer but thicker trunks.
    const rows = c.repeat(5, (i) => {
      const ground = c.terrainOutline(560 + i * 52, 16, 0.2)
      const color = c.colorAtDistance(0.8 - i * 0.19)
      const trunks = c.repeat(13 - i, () => {
        let x = c.randomBetween(0, canvasWidth)
        // Keep the path clear.
        if (i > 1 && Math.abs(x - 600) < 70 + i * 24) x += x < 600 ? -150 : 150
        // Half the width at the foot, from 5 in the farthest row to about 32 in the nearest.
        const [w, lean] = [5 + i * i * 1.7, c.randomBetween(-14, 14)]
        // The foot reaches 20 below the ground, which is painted afterwards and covers it.
        // Otherwise, gaps would show where the ground slopes.
        return `M${x - w} ${ground(x) + 20}L${x - w * 0.6 + lean} 0h${w * 1.2}L${x + w} ${ground(x) + 20}Z`
      })
      // The mist comes last in its row, so it veils this row and those behind, but not the nearer
      // ones.
      return `<path d="${trunks.join('')}" fill="${color}"/>${c.fillBelow(ground, color, c.colorAtDistance(0.7 - i * 0.17))}${c.mist(480 + i * 50, 150, 0.3)}`
    })
    return [c.sky(), c.sun(610, 300, 62), ...rows].join('')
  },

  castle(c: SceneCanvas): string {
    const { lamp = '#ffe6b0' } = c.palette
    // A bell curve with its top at y 470 for x = 600, flattening out towards 800 on both sides.
    const hill = (x: number) => 800 - 330 * Math.exp(-(((x - 600) / 260) ** 2))
    // A wall down to 640 and a pointed roof that juts out 7 on each side. With x 540, width 62 and
    // top 250, the roof's tip is at about 571, 145.
    const tower = (x: number, w: number, top: number) =>
      `M${x} 640V${top}H${x + w}V640ZM${x - 7} ${top + 1}L${x + w / 2} ${top - w * 1.7}L${x + w + 7} ${top + 1}Z`
    // The remainders scatter the windows without random numbers, within x 494 to 703 and y 340 to
    // 459. Number 4, for example, lands at 496, 368.
    const windows = c.repeat(
      13,
      (i) =>
        `<rect x="${494 + ((i * 53) % 210)}" y="${340 + ((i * 37) % 120)}" width="7" height="15" rx="3.5" fill="${lamp}"/>`,
    )
    // The hill is painted after the castle and hides the lower ends of its walls. The firs get the
    // same hill function, so they follow its slope.
    return [
      c.sky(),
      c.sun(690, 190, 54),
      c.clouds(7, 270, 120),
      c.fillBelow(c.terrainOutline(520, 80, 0.9), c.colorAtDistance(0.72), c.colorAtDistance(0.9)),
      c.mist(470, 190, 0.5),
      `<path d="${tower(480, 44, 330)}${tower(540, 62, 250)}${tower(622, 38, 300)}${tower(676, 48, 370)}M470 640V410H740V640Z" fill="${c.colorAtDistance(0.24)}"/>`,
      ...windows,
      c.fillBelow(hill, c.colorAtDistance(0.17), c.palette.land),
      c.firTrees(hill, 46, 62, c.palette.land),
    ].join('')
  },

  space(c: SceneCanvas): string {
    const { accent, sky, sun } = c.palette
    // Gives both the gradient's definition and the fill that refers to it. The definition has to
    // be put into the picture, too, or the fill would refer to nothing.
    const planet = c.gradient(
      [[mixColors(accent, sun, 0.5)], [accent], ['#0a0a22']],
      'linearGradient x1="0" x2="1" y1="0" y2="1"',
    )
    // The ring is painted across the whole planet. A piece of the planet then covers the ring's
    // upper half again, so that the ring seems to pass behind it.
    return [
      c.gradientRect(0, 0, canvasWidth, canvasHeight, [
        ['#03041a'],
        [mixColors(sky[0], '#05051c', 0.5)],
        [mixColors(sky[1], '#05051c', 0.6)],
      ]),
      `<g fill="#fff">${c.repeat(260, () => `<circle cx="${c.randomBetween(0, canvasWidth)}" cy="${c.randomBetween(0, canvasHeight)}" r="${c.randomBetween(0.5, 2)}" opacity="${c.randomBetween(0.3, 1)}"/>`).join('')}</g>`,
      c.glow(680, 260, 330, accent, 0.5),
      `${planet.svg}<circle cx="640" cy="260" r="120" fill="${planet.fill}"/>`,
      `<ellipse cx="640" cy="260" rx="214" ry="36" fill="none" stroke="${sun}" stroke-width="9" opacity=".55" transform="rotate(-18 640 260)"/>`,
      `<path d="M523 286a120 120 0 0 1 0-52q60-60 220-52a120 120 0 0 1 16 58Q620 230 523 286Z" fill="${planet.fill}" opacity=".9"/>`,
      c.fillBelow(c.terrainOutline(690, 46, 0.9), mixColors(sky[1], '#0a0a26', 0.6), '#06061a'),
      `<path d="M520 690v-70a56 56 0 0 1 112 0v70Z" fill="#e8e4f2" opacity=".9"/><path d="M546 690v-34h34v34Z" fill="${sun}"/>${c.glow(563, 672, 80, sun)}`,
    ].join('')
  },

  desert(c: SceneCanvas): string {
    // From back to front, the dunes move down and their color gets closer to that of the land.
    const dunes = c.repeat(4, (i) => {
      const sand = c.colorAtDistance(
        0.7 - i * 0.2,
        mixColors(c.palette.accent, c.palette.land, 0.2 + i * 0.1),
      )
      return c.fillBelow(c.terrainOutline(470 + i * 85, 60, 0.1), sand, mixColors(sand, c.palette.land, 0.5))
    })
    const camels = c.repeat(
      5,
      (i) =>
        `<path transform="translate(${430 + i * 72} ${548 + i * 6}) scale(.8)" d="M0 40V12q6-20 16-4q10-26 20 0l10 2 6-18q8-6 14 2l-8 4-4 24-8 6V40h-5V22H10V40Z"/>`,
    )
    // The camels come between the second and the third dune, so the nearer dunes can cover their
    // feet but the farther ones can't.
    return [
      c.sky(),
      c.sun(640, 230, 66),
      dunes[0],
      dunes[1],
      `<g fill="${c.palette.land}">${camels.join('')}</g>`,
      dunes[2],
      dunes[3],
    ].join('')
  },

  deep(c: SceneCanvas): string {
    const rays = c.repeat(7, (i) => {
      const x = 260 + i * 120
      // A ray starts above the picture, 60 wide, and slants to the right until it is 190 wide at
      // the bottom.
      return `<path d="M${x} -20h60L${x + 260} ${canvasHeight}h-190Z" fill="#fff" opacity="${c.randomBetween(0.03, 0.09)}"/>`
    })
    const fish = c.repeat(26, () => {
      const [x, y, s] = [c.randomBetween(300, 900), c.randomBetween(120, 560), c.randomBetween(0.5, 1.6)]
      return `<path transform="translate(${x} ${y}) scale(${s})" d="M0 0Q14-11 30 0l10-7v14L30 0Q14 11 0 0Z" fill="${c.colorAtDistance(0.4)}"/>`
    })
    const floor = c.terrainOutline(690, 40, 0.3)
    // The sea floor comes last and covers the foot of the sunken house, which ends at y 690.
    return [
      c.gradientRect(0, 0, canvasWidth, canvasHeight, [
        [c.palette.sky[1]],
        [c.palette.water],
        [mixColors(c.palette.water, '#000014', 0.7)],
      ]),
      ...rays,
      ...fish,
      c.fillBelow(c.terrainOutline(600, 60, 0.4), c.colorAtDistance(0.4, c.palette.water), c.palette.land),
      `<path d="M500 690V560l40-60h120l40 60v130ZM560 500l40-70 40 70Z" fill="${c.colorAtDistance(0.15)}"/>${c.glow(600, 610, 110, c.palette.lamp ?? '#d8fff2', 0.9)}<path d="M580 690v-70a20 20 0 0 1 40 0v70Z" fill="${c.palette.lamp ?? '#d8fff2'}"/>`,
      c.fillBelow(floor, c.palette.land),
    ].join('')
  },

  /** With a tram, which comes closer in videos. */
  street(c: SceneCanvas): string {
    const { lamp = '#ffdf9c', land, accent } = c.palette
    const [x, horizon] = [600, 430]
    // Draws one house in perspective. The side is 1 for right and -1 for left, and house 0 is the
    // nearest.
    const house = (side: 1 | -1, i: number) => {
      // Scale at the front and back edge of the house.
      const [near, far] = [520 / (i + 0.55), 520 / (i + 1.5)]
      // Both edges of a house use the same factor, between 0.8 and 1.3, so its roof line also
      // points to the vanishing point.
      const top = (at: number) => horizon - at * (1.05 + 0.25 * Math.sin(i * 5 + side))
      const edge = (at: number) => x + side * at * 0.62
      const color = c.colorAtDistance(0.12 + i * 0.13, mixColors(accent, land, 0.72 + 0.1 * (i % 2)))
      const windows = c.repeat(12, (w) => {
        // Four columns and three rows. Window 5 is in the second column and second row: for house
        // 0, its scale is about 712 and its y about 95.
        const at = near + (far - near) * (0.16 + (w % 4) * 0.23)
        const y = horizon - at * (0.2 + Math.floor(w / 4) * 0.27)
        const size = at * 0.055
        const color = c.random() < 0.4 ? lamp : mixColors(land, '#000014', 0.3)
        return `<rect x="${edge(at) - size / 2}" y="${y - size * 2}" width="${size}" height="${size * 1.9}" fill="${color}"/>`
      })
      const wall = `M${edge(near)} ${horizon + near * 0.45}V${top(near)}L${edge(far)} ${top(far)}V${horizon + far * 0.45}Z`
      return `<path d="${wall}" fill="${color}"/>${windows.join('')}`
    }
    // Counts down from 5, so that nearer houses are painted over farther ones.
    const rows = c.repeat(6, (i) => house(1, 5 - i) + house(-1, 5 - i))
    // The tram grows from 0.42 at the start to 1.05 after 7 s. Its foot moves down from about 525
    // to 601 meanwhile, as if it came closer along the rails.
    const size = 0.42 + c.time * 0.09
    const foot = horizon + 45 + size * 120
    const rail = (to: number) => `M${x} ${horizon + 20}L${x + to - 5} ${canvasHeight}h10Z`
    return [
      c.sky(),
      c.sun(690, 120, 26),
      `<path d="M${x - 40} ${horizon}h80L${canvasWidth} ${canvasHeight}H0Z" fill="${c.colorAtDistance(0.22)}"/>`,
      ...rows,
      `<path d="${rail(-190)}${rail(190)}" fill="${mixColors(lamp, land, 0.3)}" opacity=".8"/>`,
      `<g transform="translate(${x} ${foot}) scale(${size})">${c.glow(0, -90, 420, lamp, 0.6)}
        <path d="M-105 0V-250Q-100-285-60-290H60Q100-285 105-250V0Z" fill="${mixColors(accent, land, 0.12)}"/>
        <path d="M-88-105V-232Q-84-250-60-252H60Q84-250 88-232V-105Z" fill="${lamp}"/>
        <path d="M-22-105q0-44 22-50q22 6 22 50ZM-15-166a15 16 0 1 1 30 0Z" fill="${land}"/>
        <path d="M-105-96H105V-78H-105ZM-50-318H50V-290H-50Z" fill="#fff3da"/>
        <circle cx="-62" cy="-42" r="16" fill="#fffbe8"/><circle cx="62" cy="-42" r="16" fill="#fffbe8"/>
        ${c.glow(-62, -42, 90, '#fffbe8')}${c.glow(62, -42, 90, '#fffbe8')}</g>`,
    ].join('')
  },
} satisfies Record<string, (canvas: SceneCanvas) => string>

/**
 * Follows the keys above. `satisfies` checks the drawings without widening their names to any
 * string.
 */
export type SceneLocation = keyof typeof drawLocation

/** Somebody with a lantern, seen from behind. */
export function drawWanderer(c: SceneCanvas, x: number, foot: number, size: number): string {
  const { lamp = '#ffe6b0', land } = c.palette
  const dark = mixColors(land, '#000010', 0.4)
  // Drawn with the feet at 0 0 and nearly 90 units high, then scaled. A size of 120 gives a figure
  // about 108 high that stands on `foot`.
  return `<g transform="translate(${x} ${foot}) scale(${size / 100})">${c.glow(34, -42, 85, lamp, 0.85)}
    <path d="M-22 0Q-20-50-10-66Q0-76 10-66Q20-50 22 0Q0 6-22 0ZM-9-74a10 12 0 1 1 19 0Q0-64-9-74Z" fill="${dark}"/>
    <path d="M12-56L33-50" stroke="${dark}" stroke-width="5" stroke-linecap="round"/>
    <path d="M29-48h10l2 14h-14Z" fill="${lamp}"/></g>`
}

function drawLighthouse(c: SceneCanvas, isLit = true): string {
  const { lamp = '#ffe9b0', accent, land } = c.palette
  // A hump below the tower with small waves on it. Far from the tower, the line lies 4 to 56 below
  // the canvas, so the rock disappears there.
  const rock = (x: number) =>
    canvasHeight - 190 * Math.exp(-(((x - 610) / 210) ** 2)) - 26 * Math.sin(x / 41) + 30
  // Five stripes of 72 fill exactly the 360 between top and foot. Change these numbers together.
  const [x, foot, top] = [610, 660, 300]
  const stripes = c.repeat(5, (i) => {
    // Takes the number of a stripe's edge, not a y: 21 at the top, 38 at the foot. Neighbors share
    // an edge, so the tower tapers without steps.
    const halfWidth = (at: number) => 21 + at * 3.4
    const [a, b] = [top + i * 72, top + (i + 1) * 72]
    const color = c.colorAtDistance(0.15, i % 2 ? '#efe6dc' : accent)
    return `<path d="M${x - halfWidth(i)} ${a}H${x + halfWidth(i)}L${x + halfWidth(i + 1)} ${b}H${x - halfWidth(i + 1)}Z" fill="${color}"/>`
  })
  // Imitates a turning lamp: the beams shorten to nothing, then grow again on the opposite sides.
  // A full turn takes about 7 s.
  const beamDirection = Math.cos(c.time * 0.9 + 0.4)
  const beams = [1, -1].map((side) => {
    // The gradient is measured in the picture's units and turns with the beam. It has faded out at
    // 560, before the beam ends at 600, so no hard edge shows.
    const { fill, svg } = c.gradient(
      [
        [lamp, 0.8],
        [lamp, 0],
      ],
      `linearGradient gradientUnits="userSpaceOnUse" x1="${x}" x2="${x + side * 560 * beamDirection}" y1="0" y2="0"`,
    )
    return `${svg}<path d="M${x} ${top - 26}L${x + side * 600 * beamDirection} ${top - 130}V${top + 40}Z" fill="${fill}"/>`
  })
  // Beams and glow come before the tower, which hides where they start.
  return [
    c.sky(560),
    c.clouds(9, 200, 150),
    c.water(555, x),
    ...(isLit ? [...beams, c.glow(x, top - 24, 150, lamp, 0.9)] : []),
    ...stripes,
    `<path d="M${x - 34} ${top}h68v-9h-68ZM${x - 20} ${top - 50}h40l-20-26Z" fill="${land}"/>`,
    `<rect x="${x - 15}" y="${top - 50}" width="30" height="41" fill="${isLit ? lamp : c.colorAtDistance(0.2)}"/>`,
    `<path d="M${x - 8} ${foot}v-44a8 8 0 0 1 16 0v44Z" fill="${land}"/>`,
    c.fillBelow(rock, c.colorAtDistance(0.1), land),
  ].join('')
}
