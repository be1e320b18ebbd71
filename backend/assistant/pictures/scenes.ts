/*
 * Draws the backgrounds of the pictures: each scene takes a canvas and returns SVG elements as one
 * string, to which `renderScene` adds the figures in the foreground. SVG paints in document order,
 * so the returned lists run from the sky or wall to the nearest things, and moving an entry
 * changes what covers what. Chance comes from the seeded canvas, so an added, removed or reordered
 * draw changes the later ones for the same seed. `c.time` only enters the arithmetic here and
 * never decides whether a value is drawn, so a scene keeps its layout while it moves.
 */
import { mixColors } from './Palette'
import { canvasHeight, canvasWidth, type SceneCanvas } from './SceneCanvas'
import { pickRandom } from './seededRandom'

/**
 * The string has no outer svg element, because `renderScene` joins it with the foreground before
 * the canvas wraps both.
 */
type DrawScene = (canvas: SceneCanvas) => string

function mountains(c: SceneCanvas): string {
  // `sunX` is drawn once and given to both the sun and the water, so that they agree on where the
  // light is.
  const [sunX, lake] = [c.randomBetween(300, 900), c.randomBetween(600, 650)]
  // From the first range to the fourth, the base moves down from 400 to 586 and the distance falls
  // from 0.82 to 0.22, so each is painted lower and nearer than the one before. Only the last
  // range carries trees. Each mist is added after its own range and before the next, which
  // therefore rises in front of it.
  const layers = c.repeat(4, (i) => {
    const outline = c.terrainOutline(400 + i * 62, 95 - i * 14, i < 3 ? 0.9 : 0.2)
    const near = c.colorAtDistance(0.82 - i * 0.2)
    const trees = i === 3 ? c.firTrees(outline, 70, 46, c.colorAtDistance(0.16)) : ''
    return (
      c.fillBelow(outline, near, c.colorAtDistance(0.95 - i * 0.17)) + trees + c.mist(440 + i * 60, 130, 0.35)
    )
  })
  const shore = c.terrainOutline(canvasHeight - 62, 20, 0.2)
  return [
    c.sky(),
    c.sun(sunX, c.randomBetween(190, 320), 40),
    c.clouds(4, 210, 90),
    ...layers,
    c.water(lake, sunX),
    c.fillBelow(shore, c.colorAtDistance(0.04), c.palette.land),
    c.firTrees(shore, 24, 175, c.palette.land),
  ].join('')
}

function coast(c: SceneCanvas): string {
  const horizon = 500
  // `side` mirrors the scene: 1 puts the lighthouse at x = 930, -1 at 270. The cliff follows it,
  // while the boats start on the other half of the sea.
  const [side, sunX] = [c.random() < 0.5 ? -1 : 1, c.randomBetween(380, 820)]
  const towerX = 600 + side * 330
  const { lamp, accent, sun, land } = c.palette
  // Height of the land at `x`, as a function that `fillBelow` can trace. `inland` is 0 at 120
  // units from the middle on the side of the tower and 1 at 600 units; under the tower it is (330
  // - 120) / 480, about 0.44, which lifts the land by about 165. Where it is negative, the outline
  // lies below the picture, so no land shows there.
  const cliff = (x: number) => {
    const inland = ((x - 600) * side - 120) / 480
    return inland < 0
      ? canvasHeight + 20
      : canvasHeight - 250 * Math.sqrt(Math.min(1, inland)) - 16 * Math.sin(x / 34)
  }
  // Ten units below the edge of the cliff. The cliff is painted last and hides the foot, so the
  // tower doesn't seem to float on the uneven ground.
  const towerBottom = cliff(towerX) + 10
  const towerTop = towerBottom - 260
  const stripes = c.repeat(5, (i) => {
    // Half the width of the tower at height `y`: 22 at the top and 35 at the bottom. Five stripes
    // of 52 fill the 260 units exactly, and as even ones have the accent color, the tower begins
    // and ends with it.
    const half = (y: number) => 22 + ((y - towerTop) / 260) * 13
    const [a, b] = [towerTop + i * 52, towerTop + i * 52 + 52]
    const color = i % 2 ? '#fbf1e6' : accent
    return `<path d="M${towerX - half(a)} ${a}H${towerX + half(a)}L${towerX + half(b)} ${b}H${towerX - half(b)}Z" fill="${c.colorAtDistance(0.12, color)}"/>`
  })
  const shadowGradient = c.gradient(
    [
      ['#10103a', 0],
      ['#10103a', 0.35],
    ],
    'linearGradient',
  )
  // Repeats the outline of the stripes, 44 wide at the top and 70 at the bottom, so it has to
  // change together with `half`.
  const towerShadow = `${shadowGradient.svg}<path d="M${towerX - 22} ${towerTop}h44l13 260h-70Z" fill="${shadowGradient.fill}"/>`
  // Runs between 1 and -1, so the beam shrinks to nothing sideways and then points the other way.
  // A full turn takes about 7 units of time.
  const turn = Math.cos(c.time * 0.9)
  // The gradient is measured in units of the picture and ends at the same x as the beam, so the
  // light fades out at its tip however long the beam is at the moment.
  const beam = c.gradient(
    [
      [lamp ?? sun, 0.75],
      [lamp ?? sun, 0],
    ],
    `linearGradient gradientUnits="userSpaceOnUse" x1="${towerX}" x2="${towerX - side * 760 * turn}" y1="0" y2="0"`,
  )
  // Palettes without a `lamp` get no beam, although the lantern itself is still painted, in a pale
  // color.
  const lightBeam = lamp
    ? `${beam.svg}<path d="M${towerX} ${towerTop - 30}L${towerX - side * 760 * turn} ${towerTop - 150}V${towerTop + 50}Z" fill="${beam.fill}"/>${c.glow(towerX, towerTop - 28, 120, lamp, 0.8)}`
    : ''
  // Later boats are nearer: they lie 14, 40 and 118 below the horizon at scales of 0.5, 0.95 and
  // 1.4. All drift to the right with time, and `i` shifts the bobbing so that they don't rise
  // together.
  const boats = c.repeat(3, (i) => {
    const [x, s] = [600 - side * c.randomBetween(40, 520) + c.time * 9, 0.5 + i * 0.45]
    const y = horizon + 14 + i * i * 26 + Math.sin(c.time * 2 + i) * 2
    return `<g transform="translate(${x} ${y}) scale(${s})"><path d="M-30 0H34L24 13H-20Z" fill="${c.colorAtDistance(0.2)}"/><path d="M2-4V-76Q36-40 34-4Z" fill="#fff8ea"/><path d="M-3-4V-62Q-22-30-24-4Z" fill="${accent}"/></g>`
  })
  return [
    c.sky(horizon),
    c.sun(sunX, c.randomBetween(250, 400), 46),
    c.clouds(5, 250, 130),
    c.fillBelow(c.terrainOutline(horizon - 14, 15, 0.3), c.colorAtDistance(0.75)),
    c.water(horizon, sunX),
    ...boats,
    lightBeam,
    ...stripes,
    towerShadow,
    `<path d="M${towerX - 32} ${towerTop}h64v-8h-64Z M${towerX - 19} ${towerTop - 50}h38l-19-24Z" fill="${land}"/><rect x="${towerX - 15}" y="${towerTop - 50}" width="30" height="42" fill="${lamp ?? '#dff2f4'}"/><path d="M${towerX - 15} ${towerTop - 50}v42M${towerX} ${towerTop - 50}v42M${towerX + 15} ${towerTop - 50}v42" stroke="${land}" stroke-width="3"/>`,
    c.fillBelow(cliff, c.colorAtDistance(0.14), land),
  ].join('')
}

function city(c: SceneCanvas): string {
  const river = 655
  const sunX = c.randomBetween(250, 950)
  // Three rows of houses from back to front, each darker in distance and lower: the greatest
  // heights are 330, 245 and 160. They are joined into one string because it is painted twice, and
  // a second run would draw different houses for the reflection.
  const skyline = c
    .repeat(3, (row) => {
      const shapes: string[] = []
      const color = c.colorAtDistance(0.7 - row * 0.28)
      // The step is at the end of the body, as it depends on the width of the house. A house is at
      // least 36 wide and moves on by at least 30, so the loop ends; the small random part makes
      // neighbors overlap or leaves a narrow gap.
      for (let x = c.randomBetween(-60, 0); x < canvasWidth; ) {
        const w = c.randomBetween(52, 116) - row * 8
        const h = (330 - row * 85) * c.randomBetween(0.42, 1)
        const y = river - h
        // Nothing, an antenna, a gable or a raised block. Each begins at `y + 1`, one unit inside
        // the wall, so no seam shows between wall and roof.
        const roof = pickRandom(
          [
            '',
            `M${x + w / 2 - 2} ${y + 1}v-${h / 6}h4v${h / 6}Z`,
            `M${x} ${y + 1}L${x + w / 2} ${y - w / 3}L${x + w} ${y + 1}Z`,
            `M${x + w * 0.2} ${y + 1}v-16h${w * 0.6}v16Z`,
          ],
          c.random,
        )
        shapes.push(`<path d="M${x} ${y}H${x + w}V${river}H${x}Z${roof}" fill="${color}"/>`)
        // Windows sit on a grid of 15 × 21. The limits keep them at least 5 units from the right
        // wall and 6 from the river.
        for (let wx = x + 9; wx < x + w - 12; wx += 15) {
          for (let wy = y + 14; wy < river - 16; wy += 21) {
            // With a lamp in the palette fewer windows are lit, but they are stronger: opacity
            // starts at 0.35 instead of 0.12. The random part grows with the row, from none at the
            // back to as much as 0.5 in front.
            const isLit = c.random() < (c.palette.lamp ? 0.42 : 0.75)
            const shine = c.palette.lamp ?? '#ffffff'
            if (isLit)
              shapes.push(
                `<rect x="${wx}" y="${wy}" width="7" height="10" fill="${shine}" opacity="${(c.palette.lamp ? 0.35 : 0.12) + row * 0.25 * c.random()}"/>`,
              )
          }
        }
        x += w + c.randomBetween(-6, 10)
      }
      return shapes.join('') + c.mist(river - 130, 180, 0.25)
    })
    .join('')
  const bridgeX = c.randomBetween(0.9, 1.1) * 240
  // The cables fan out from near the top of the pylon to points 34 apart on the deck, from 391
  // left of it to 391 right of it.
  const cables = c.repeat(24, (i) => `M${bridgeX} ${river - 195}L${bridgeX + (i - 11.5) * 34} ${river - 22}`)
  // The reflection is the skyline turned upside down around the river line: `y` becomes 1310 - y,
  // so 555 lands on 755 and 655 stays where it is. It comes after the water, which would otherwise
  // cover it.
  return [
    c.sky(),
    c.sun(sunX, c.randomBetween(130, 300), 44),
    c.clouds(4, 230, 110),
    skyline,
    c.water(river, sunX),
    `<g transform="translate(0 ${river * 2}) scale(1 -1)" opacity=".16">${skyline}</g>`,
    `<path d="${cables.join('')}" stroke="${c.colorAtDistance(0.1)}" stroke-width="1.6" opacity=".7"/><path d="M0 ${river - 24}H${canvasWidth}v10H0ZM${bridgeX - 7} ${river + 40}V${river - 205}h14V${river + 40}Z" fill="${c.colorAtDistance(0.04)}"/>`,
    c.repeat(9, (i) => c.glow(i * 150 + 30, river - 30, 16, c.palette.lamp ?? '#ffffff', 0.8)).join(''),
  ].join('')
}

function train(c: SceneCanvas): string {
  const { lamp = '#eef8ff', accent, land } = c.palette
  const track = 505
  // Each piece is 150 wide: two half pillars of 24 and an opening of 102 under a half circle with
  // radius 51. Neighbors touch, which makes whole pillars of 48, and nine pieces from -60 to 1290
  // cover the full width.
  const arches = c.repeat(9, (i) => {
    const x = i * 150 - 60
    return `M${x} ${track}h150V${canvasHeight}h-24V${track + 100}a51 51 0 0 0-102 0V${canvasHeight}h-24Z`
  })
  const stone = c.colorAtDistance(0.36)
  const start = c.randomBetween(90, 260) + c.time * 42
  // Cars are 166 long and 172 apart, which leaves a gap of 6. The sixth is the rightmost and
  // leads, since `start` grows with time.
  const cars = c.repeat(6, (i) => {
    const x = start + i * 172
    // Six windows are made for the front car, too, but only four are used: the fourth ends at 103,
    // while a fifth would reach 127 and stick out where the nose starts to slope at 118.
    const windows = c.repeat(
      6,
      (w) =>
        `<rect x="${x + 15 + w * 24}" y="${track - 42}" width="16" height="17" rx="3" fill="${lamp}" opacity="${c.randomBetween(0.75, 1)}"/>`,
    )
    const nose = i === 5 ? `M${x} ${track - 56}h118q40 6 48 48H${x}Z` : `M${x} ${track - 56}h166v48H${x}Z`
    return `${c.glow(x + 80, track - 30, 120, lamp, 0.14)}<path d="${nose}" fill="${mixColors(accent, land, 0.28)}"/><path d="M${x} ${track - 17}h166v9H${x}Z" fill="${land}" opacity=".6"/>${windows.slice(0, i === 5 ? 4 : 6).join('')}`
  })
  const [far, middle, near] = [
    c.terrainOutline(390, 70, 0.85),
    c.terrainOutline(500, 52, 0.3),
    c.terrainOutline(735, 36, 0.2),
  ]
  return [
    c.sky(),
    c.sun(c.randomBetween(200, 1000), c.randomBetween(140, 260), 38),
    c.clouds(4, 200, 80),
    c.fillBelow(far, c.colorAtDistance(0.78), c.colorAtDistance(0.9)),
    c.mist(400, 150),
    c.fillBelow(middle, c.colorAtDistance(0.55), c.colorAtDistance(0.7)),
    c.firTrees(middle, 60, 40, c.colorAtDistance(0.45)),
    c.mist(560, 170, 0.45),
    `<path d="${arches.join('')}" fill="${stone}"/><path d="M0 ${track - 8}H${canvasWidth}v16H0Z" fill="${c.colorAtDistance(0.2)}"/>`,
    ...cars,
    c.mist(640, 130, 0.4),
    c.fillBelow(near, c.colorAtDistance(0.12), land),
    c.firTrees(near, 34, 120, c.colorAtDistance(0.06)),
  ].join('')
}

/** A set table from above. */
function table(c: SceneCanvas): string {
  const cloth = pickRandom(['#f3d9c0', '#2f4a4f', '#e9e2d2', '#c8553d', '#34405c'], c.random)
  // Compares strings: colors whose first hex digit is below 9 count as dark, here `#2f4a4f` and
  // `#34405c`. That works only for lowercase or uppercase six-digit colors whose red tells their
  // brightness.
  const isDark = cloth < '#9'
  // The group sets the color, so `inner` must come without a fill of its own.
  const shadow = (inner: string) =>
    `<g transform="translate(14 20)" fill="#0d0a1c" opacity=".22">${inner}</g>`
  // A `filling` is drawn around 0, 0 for a plate with radius 150 and scaled to the real one, by
  // 1.68 for the big plate. The inner circle has a radius of 114 in these units, so fillings
  // should stay within that.
  const plate = (x: number, y: number, r: number, filling: string) =>
    `${shadow(`<circle cx="${x}" cy="${y}" r="${r}"/>`)}<circle cx="${x}" cy="${y}" r="${r}" fill="#fdfaf3"/><circle cx="${x}" cy="${y}" r="${r * 0.76}" fill="#efe8da"/><g transform="translate(${x} ${y}) scale(${r / 150})">${filling}</g>`
  // Nine wedges, 40 degrees apart and about 36 degrees wide, leave thin pale lines between them.
  const slice = (x: number, y: number, r: number, color: string) => {
    const segments = c.repeat(
      9,
      (i) =>
        `<path transform="rotate(${i * 40})" d="M0-5L${r * 0.24} ${-r * 0.74}A${r * 0.4} ${r * 0.4} 0 0 0 ${-r * 0.24} ${-r * 0.74}Z"/>`,
    )
    return `<g transform="translate(${x} ${y}) rotate(${c.randomBetween(0, 40)})"><circle r="${r}" fill="${color}"/><circle r="${r * 0.87}" fill="#fff4d8"/><g fill="${color}">${segments.join('')}</g></g>`
  }
  const leaves = (count: number, spread: number) =>
    c
      .repeat(count, () => {
        // The square root spreads the leaves evenly over the circle; without it they would crowd
        // in the middle. A draw of 0.25 gives half the radius, and that inner circle has just a
        // quarter of the area.
        const [angle, distance] = [c.randomBetween(0, 360), Math.sqrt(c.random()) * spread]
        const green = pickRandom(['#4f8a4c', '#76a95a', '#2f6b4a', '#a3c46c'], c.random)
        return `<path transform="rotate(${angle}) translate(${distance} 0) rotate(${c.randomBetween(0, 360)})" d="M-26 0Q0-22 26 0Q0 22-26 0Z" fill="${green}"/>`
      })
      .join('')
  const berries = (count: number, spread: number, colors: string[]) =>
    c
      .repeat(count, () => {
        // The angle is in radians here, up to about a full turn, because `Math.cos` and `Math.sin`
        // need it; the leaves use degrees for SVG.
        const [angle, distance, r] = [
          c.randomBetween(0, 6.3),
          Math.sqrt(c.random()) * spread,
          c.randomBetween(11, 19),
        ]
        const [x, y] = [Math.cos(angle) * distance, Math.sin(angle) * distance]
        return `<circle cx="${x}" cy="${y}" r="${r}" fill="${pickRandom(colors, c.random)}"/><circle cx="${x - r / 3}" cy="${y - r / 3}" r="${r / 4}" fill="#fff" opacity=".6"/>`
      })
      .join('')
  // Each noodle is an arc of about 135 degrees around a point near the middle, with its own radius
  // and rotation.
  const noodles = () =>
    `<g fill="none" stroke-width="8" stroke-linecap="round">${c
      .repeat(46, () => {
        const r = c.randomBetween(14, 92)
        return `<path transform="rotate(${c.randomBetween(0, 360)}) translate(${c.randomBetween(-14, 14)})" d="M${-r} 0A${r} ${r} 0 0 1 ${r * 0.7} ${-r * 0.7}" stroke="${pickRandom(['#f2c766', '#e8b04b', '#f7d98c'], c.random)}"/>`
      })
      .join('')}</g>`
  // Functions, so that a filling makes its random draws only when it is chosen, and two plates
  // with the same kind still look different.
  const fillings = [
    () => leaves(46, 84) + berries(11, 82, ['#d8432f', '#ef6a3a']) + slice(40, -34, 30, '#f0a826'),
    () => noodles() + leaves(7, 46) + berries(6, 70, ['#d8432f']),
    () =>
      `<circle r="106" fill="#e2843a"/><circle r="106" fill="#f6b25a" opacity=".4" cx="-8" cy="-8" transform="scale(.9)"/>${leaves(6, 34)}${berries(13, 72, ['#fbe7c0', '#7fa653'])}`,
    () => berries(44, 86, ['#5a2d62', '#c8324a', '#3c4c94']) + leaves(5, 70),
  ]
  const [cupX, cupY] = [c.randomBetween(930, 1010), c.randomBetween(180, 260)]
  // Only the bend of the wisps changes with time, and `i` shifts it from one to the next; their
  // feet stay on the cup.
  const steam = c.repeat(
    3,
    (i) =>
      `<path d="M${cupX - 24 + i * 24} ${cupY - 6}q${16 * Math.sin(c.time * 2 + i)}-22 0-44t0-44" stroke="#fff" stroke-width="7" stroke-linecap="round" fill="none" opacity=".22"/>`,
  )
  const fork = 'M-3 150V-60M-3-60q-17-4-16-26V-140M-3-60q17-4 16-26V-140M-3-60V-140'
  // The woven lines are nearly transparent, so they have to be light on dark cloth and dark on
  // light cloth to show at all.
  const lineColor = isDark ? '#ffffff' : '#3b2418'
  return [
    `<rect width="${canvasWidth}" height="${canvasHeight}" fill="${cloth}"/>`,
    `<path d="${c.repeat(26, (i) => `M${i * 50} 0V${canvasHeight}M0 ${i * 50}H${canvasWidth}`).join('')}" stroke="${lineColor}" stroke-width="13" opacity=".05"/>`,
    plate(560, 440, 252, pickRandom(fillings, c.random)()),
    plate(190, 190, 142, pickRandom(fillings, c.random)()),
    plate(1010, 640, 150, pickRandom(fillings, c.random)()),
    `${shadow(`<circle cx="${cupX}" cy="${cupY}" r="86"/>`)}<circle cx="${cupX}" cy="${cupY}" r="118" fill="#fdfaf3"/><path d="M${cupX + 66} ${cupY - 14}h62v28h-62Z" fill="#e8dfce"/><circle cx="${cupX}" cy="${cupY}" r="80" fill="#e8dfce"/><circle cx="${cupX}" cy="${cupY}" r="67" fill="#57301d"/><circle cx="${cupX}" cy="${cupY}" r="52" fill="#b77a4b"/><path d="M${cupX} ${cupY + 30}q-44-28-26-48 16-12 26 6 10-18 26-6 18 20-26 48Z" fill="#f4dcc0"/>`,
    ...steam,
    `<path transform="translate(262 500)" d="${fork}" stroke="#c9c6c4" stroke-width="10" stroke-linecap="round" fill="none"/>`,
    `<g transform="translate(160 650)">${slice(0, 0, 62, '#f4b02a')}${slice(98, 58, 54, '#e8642c')}</g>`,
    `<g transform="translate(700 95)">${leaves(9, 60)}</g>`,
    c.gradientRect(0, 0, canvasWidth, canvasHeight, [
      ['#ffe9c4', 0.16],
      ['#1b1034', 0.2],
    ]),
  ].join('')
}

const plants = (c: SceneCanvas) => windowSill(c, { hasCat: false })
const cat = (c: SceneCanvas) => windowSill(c, { hasCat: true })

/** A window sill full of plants, and maybe a cat. */
function windowSill(c: SceneCanvas, { hasCat }: { hasCat: boolean }): string {
  const sill = 655
  // A palette with a lamp mixes in less of the cream color, and the wall keeps more of the color
  // of the air.
  const wall = mixColors(c.palette.air, '#fff2e2', c.palette.lamp ? 0.25 : 0.65)
  const [left, right, top] = [190, 1010, 70]
  // The landscape is clipped to the arched window. `frame` follows the same curve, so both paths
  // must change together, or the view sticks out beside the frame.
  const outside = `<clipPath id="pane"><path d="M${left} ${sill}V290Q${left} ${top} 600 ${top}T${right} 290V${sill}Z"/></clipPath><g clip-path="url(#pane)">${c.sky()}${c.sun(c.randomBetween(420, 800), c.randomBetween(190, 330), 44)}${c.clouds(4, 260, 120)}${c.fillBelow(c.terrainOutline(560, 42, 0.4), c.colorAtDistance(0.72))}${c.fillBelow(c.terrainOutline(615, 24, 0.2), c.colorAtDistance(0.5))}</g>`
  const frame = `<path d="M${left} ${sill}V290Q${left} ${top} 600 ${top}T${right} 290V${sill}M600 ${top}V${sill}M${left} 350H${right}" fill="none" stroke="#fffaf0" stroke-width="17"/>`
  // Draws a new color with every call, so even the leaves of one plant differ.
  const green = () =>
    mixColors(
      pickRandom(['#2f6f53', '#4f9062', '#7fae5e', '#24584e'], c.random),
      c.palette.land,
      c.palette.lamp ? 0.35 : 0.05,
    )
  // A leaf grows from 0, 0 straight up to `-long` and is then turned by `angle` degrees. Its
  // widest part measures about `wide`, as the curves reach only half way to their control points.
  // The angle also shifts the swaying of 1.6 degrees at most, so leaves don't move in step.
  const leaf = (angle: number, long: number, wide: number) =>
    `<g transform="rotate(${angle + Math.sin(c.time * 1.1 + angle) * 1.6})"><path d="M0 0Q${wide} ${-long * 0.55} 0 ${-long}Q${-wide} ${-long * 0.55} 0 0Z" fill="${green()}"/><path d="M0 0V${-long * 0.9}" stroke="#fff" opacity=".16" stroke-width="2"/></g>`
  // Every plant has its root at 0, 0 and grows upwards, so a pot only needs to move it into place.
  // The kinds are a fan of narrow leaves, stems with one broad leaf each, three rounded columns,
  // and flowers with six petals.
  const plantKinds = [
    () =>
      c.repeat(15, (i) => leaf(-70 + i * 10, c.randomBetween(190, 300), c.randomBetween(16, 28))).join(''),
    () =>
      c
        .repeat(8, (i) => {
          const [angle, stem] = [-58 + i * 17, c.randomBetween(110, 230)]
          return `<g transform="rotate(${angle})"><path d="M0 0V${-stem}" stroke="${green()}" stroke-width="5"/><g transform="translate(0 ${-stem + 14})">${leaf(c.randomBetween(-20, 20), 108, 74)}</g></g>`
        })
        .join(''),
    () =>
      `${c
        .repeat(
          3,
          (i) =>
            `<rect x="${-34 + i * 22 - (i === 1 ? 14 : 0)}" y="${-[110, 230, 90][i]!}" width="${i === 1 ? 52 : 26}" height="${[110, 230, 90][i]! + 8}" rx="${i === 1 ? 26 : 13}" fill="${green()}"/>`,
        )
        .join('')}<circle cx="-2" cy="-232" r="13" fill="${c.palette.accent}"/>`,
    () =>
      c
        .repeat(9, (i) => {
          const [angle, stem] = [-40 + i * 10, c.randomBetween(150, 270)]
          const petals = c.repeat(
            6,
            (p) => `<ellipse transform="rotate(${p * 60})" cy="-17" rx="11" ry="18"/>`,
          )
          return `<g transform="rotate(${angle})"><path d="M0 0V${-stem}" stroke="${green()}" stroke-width="4"/>${leaf(24, 80, 16)}<g transform="translate(0 ${-stem})" fill="${pickRandom([c.palette.accent, '#fff1dc', '#f29bb0'], c.random)}">${petals.join('')}<circle r="9" fill="#f4bb3c"/></g></g>`
        })
        .join(''),
  ]
  const fur = pickRandom(['#2b2438', '#d9824a', '#8c8798', '#f2e6d8'], c.random)
  // Swings between 24 and 56 and moves only the tip of the tail.
  const tail = 40 + Math.sin(c.time * 1.8) * 16
  const sitting = `<g transform="translate(585 ${sill + 4}) scale(1.25)" fill="${fur}"><path d="M56-14q62 6 56-46t${tail}-34" fill="none" stroke="${fur}" stroke-width="17" stroke-linecap="round"/><path d="M-72 0Q-84-92-32-132Q0-152 32-132Q84-92 72 0Z"/><circle cy="-160" r="45"/><path d="M-44-168L-42-226L-10-200ZM44-168L42-226L10-200Z"/><path d="M-9-120q9 7 18 0M-9-96q9 7 18 0M-9-72q9 7 18 0" stroke="#000" stroke-width="5" opacity=".14" fill="none"/></g>`
  const pots = c.repeat(4, (i) => {
    // The cat takes the room of the two middle pots: it is painted in place of the second, and the
    // third stays empty.
    if (hasCat && (i === 1 || i === 2)) return i === 1 ? sitting : ''
    const [x, w, h] = [
      250 + i * 232 + c.randomBetween(-24, 24),
      c.randomBetween(52, 74),
      c.randomBetween(88, 122),
    ]
    const clay = mixColors(
      pickRandom(['#c96f4a', '#f1e3cf', '#33506b', '#e0a458'], c.random),
      c.palette.land,
      c.palette.lamp ? 0.3 : 0,
    )
    // The offset of 1 gives the four pots the kinds 1, 2, 3 and 0, so none appears twice. The
    // plant starts 6 units below the edge of the pot, and pot and rim are painted after it to hide
    // the root. The pot narrows from twice `w` to 1.44 times `w`.
    return `<g transform="translate(${x} ${sill + 6 - h})">${plantKinds[(i + 1) % 4]!()}</g><ellipse cx="${x + 16}" cy="${sill + 8}" rx="${w + 18}" ry="9" fill="#1b1034" opacity=".2"/><path d="M${x - w} ${sill - h}h${w * 2}l${-w * 0.28} ${h + 6}h${-w * 1.44}Z" fill="${clay}"/><path d="M${x - w - 6} ${sill - h - 6}h${w * 2 + 12}v20h${-w * 2 - 12}Z" fill="${mixColors(clay, '#ffffff', 0.14)}"/>`
  })
  return [
    c.gradientRect(0, 0, canvasWidth, canvasHeight, [[wall], [mixColors(wall, c.palette.land, 0.18)]]),
    outside,
    frame,
    `<path d="M120 ${sill}H1080v30H120Z" fill="#fffaf0"/><path d="M120 ${sill + 30}H1080v12H120Z" fill="#1b1034" opacity=".18"/>`,
    ...pots,
    c.glow(600, 330, 760, c.palette.sun, 0.16),
  ].join('')
}

/** Northern lights above a hut in the snow. */
function northernLights(c: SceneCanvas): string {
  // All colors of this scene are written here, so the palette of the canvas doesn't change them.
  const curtains = c.repeat(5, (i) => {
    const color = ['#5dffc4', '#3fe0d0', '#8f7bff', '#5dffa6', '#d36bff'][i]!
    const [base, phase, size] = [c.randomBetween(260, 400), c.randomBetween(0, 9), c.randomBetween(50, 110)]
    const { fill, svg } = c.gradient([
      [color, 0],
      [color, 0.5],
      [color, 0.08],
    ])
    // A curtain consists of 100 upright strips. They are 12.6 wide but only 12 apart, and the
    // overlap prevents gaps. `y` is the lower edge, moved by a slow and a fast wave; the length
    // varies from 120 to 300 and the opacity from 0.05 to 0.75.
    const strips = c.repeat(100, (x) => {
      const y = base + Math.sin(x / 11 + phase + c.time * 0.35) * size + Math.sin(x / 4.3 + c.time * 0.6) * 16
      const long = 210 + 90 * Math.sin(x / 6 + phase * 3 + c.time)
      return `<rect x="${x * 12}" y="${y - long}" width="12.6" height="${long}" opacity="${0.4 + 0.35 * Math.sin(x / 3.1 + phase + c.time)}"/>`
    })
    return `${svg}<g fill="${fill}">${strips.join('')}</g>`
  })
  const [hills, snow] = [c.terrainOutline(540, 52, 0.75), c.terrainOutline(665, 24, 0.15)]
  const x = c.randomBetween(330, 870)
  // The outline gives the height of the snow at the hut. The hut stands 12 units lower, so that
  // its corners don't hang in the air on a slope.
  const y = snow(x) + 12
  return [
    c.gradientRect(0, 0, canvasWidth, canvasHeight, [['#040820'], ['#0f2148'], ['#1f5068']]),
    `<g fill="#fff">${c.repeat(240, () => `<circle cx="${c.randomBetween(0, canvasWidth)}" cy="${c.randomBetween(0, 520)}" r="${c.randomBetween(0.5, 1.8)}" opacity="${c.randomBetween(0.3, 0.95)}"/>`).join('')}</g>`,
    ...curtains,
    c.fillBelow(hills, '#7fa6b8', '#2b4a6b'),
    c.firTrees(hills, 60, 48, '#123049'),
    c.fillBelow(snow, '#cfe6ea', '#5c86a3'),
    c.firTrees(snow, 26, 130, '#0b1d33'),
    c.glow(x, y - 30, 230, '#ffc46b', 0.5),
    `<path d="M${x - 74} ${y - 66}L${x} ${y - 128}L${x + 74} ${y - 66}V${y}h-148Z" fill="#2a1a2c"/><path d="M${x - 94} ${y - 58}L${x} ${y - 138}L${x + 94} ${y - 58}l-12 3L${x} ${y - 122}L${x - 82} ${y - 55}Z" fill="#eef8fa"/><path d="M${x - 46} ${y - 50}h34v30h-34ZM${x + 14} ${y - 50}h28V${y}h-28Z" fill="#ffd27a"/>`,
  ].join('')
}

/** A desk by the window. */
function desk(c: SceneCanvas): string {
  const top = 665
  const wall = mixColors(c.palette.land, c.palette.air, 0.42)
  // The lamp on the desk is lit with any palette, so it needs a color even if there is none for
  // lamps.
  const lamp = c.palette.lamp ?? '#fff0c8'
  // The bars of a chart on the screen grow from left to right, as the random part is multiplied by
  // `i`. They share the lower edge `top - 52` and bounce by up to 5 units.
  const bars = c.repeat(7, (i) => {
    const h = 24 + i * c.randomBetween(11, 17) + Math.sin(c.time * 2 + i) * 5
    return `<rect x="${498 + i * 30}" y="${top - 52 - h}" width="18" height="${h}" rx="4" fill="${i % 3 === 2 ? c.palette.accent : '#8fa4ff'}"/>`
  })
  // Books are 26 high and stacked every 27 units from the desk upwards, each a little out of line.
  const books = c.repeat(
    6,
    (i) =>
      `<rect x="${900 + c.randomBetween(-12, 12)}" y="${top - 28 - i * 27}" width="${c.randomBetween(130, 180)}" height="26" rx="4" fill="${mixColors(pickRandom(['#e2704f', '#f3d9a4', '#4b8e8d', '#6c63c7', '#f2eee2'], c.random), c.palette.land, 0.22)}"/>`,
  )
  // The window is painted as clipped view first and frame second, with the same rounded rectangle
  // in both. The glow follows before the desk and the lamp, so it brightens the wall and window
  // but not the things in front.
  return [
    c.gradientRect(0, 0, canvasWidth, canvasHeight, [[wall], [mixColors(wall, c.palette.land, 0.35)]]),
    `<clipPath id="pane"><rect x="360" y="84" width="600" height="350" rx="14"/></clipPath><g clip-path="url(#pane)">${c.sky(480)}${c.sun(c.randomBetween(480, 860), c.randomBetween(150, 270), 32)}${c.clouds(4, 220, 70)}${c.fillBelow(c.terrainOutline(385, 34, 0.7), c.colorAtDistance(0.65))}</g><path d="M360 98q0-14 14-14h572q14 0 14 14v322q0 14-14 14H374q-14 0-14-14ZM660 84V434M340 442H980" fill="none" stroke="#f8efe2" stroke-width="15"/>`,
    c.glow(232, 385, 430, lamp, 0.55),
    `<path d="M0 ${top}H${canvasWidth}V${canvasHeight}H0Z" fill="${mixColors('#a8643f', c.palette.land, 0.35)}"/><path d="M0 ${top}H${canvasWidth}v14H0Z" fill="#ffdcae" opacity=".35"/>`,
    `<path d="M150 ${top + 4}h130v-14H150ZM215 ${top - 8}L180 475L250 355" stroke="${c.palette.accent}" stroke-width="11" fill="none" stroke-linejoin="round"/><path d="M196 397L268 317L330 395Z" fill="${c.palette.accent}"/><ellipse cx="262" cy="396" rx="62" ry="9" fill="${lamp}"/>`,
    `<path d="M450 ${top - 232}q0-12 12-12h300q12 0 12 12V${top - 22}H450Z" fill="#20223f"/><path d="M462 ${top - 230}H762V${top - 34}H462Z" fill="#2f3566"/><path d="M482 ${top - 212}h150v13H482ZM482 ${top - 188}h94v9H482Z" fill="#fff" opacity=".75"/>${bars.join('')}<path d="M408 ${top - 22}H816l20 24H388Z" fill="#c9cede"/>`,
    ...books,
    `<path d="M316 ${top - 70}h66v58q0 18-18 18h-30q-18 0-18-18ZM382 ${top - 54}q30 0 26 22t-28 16" fill="#fff6e8" stroke="#fff6e8" stroke-width="7" fill-opacity="1"/>`,
  ].join('')
}

/** A road that winds towards the sun. */
function road(c: SceneCanvas): string {
  const [horizon, sunX] = [400, c.randomBetween(430, 770)]
  // The sign decides to which side the road swings first.
  const bend = c.randomBetween(50, 110) * (c.random() < 0.5 ? 1 : -1)
  /** `side` is -1 or 1 for the edges of the road, and 0 for its middle. */
  const lineAlongRoad = (side: number) =>
    c.repeat(60, (i) => {
      // The power gathers the points near the horizon, as perspective does: halfway along, at i =
      // 30, the road has come only about 28% of the way down.
      const near = (i / 59) ** 1.9
      // The middle leads from below the sun to about x = 600 at the lower edge, with one full
      // swing that widens from 0.3 to 1.8 times `bend`. Half the width of the road grows from 3 to
      // 208.
      const x = sunX + (600 - sunX) * near + Math.sin(i / 9.5) * bend * (0.3 + near * 1.5)
      return `${(x + side * (3 + near * 205)).toFixed(1)} ${(horizon + 8 + near * (canvasHeight - horizon)).toFixed(1)}`
    })
  // Two of every four steps are painted, which makes dashes with gaps of equal steps that look
  // longer towards the viewer. Each step is a path of its own because the line widens, from 0.6 to
  // about 11.
  const dashes = lineAlongRoad(0).flatMap((point, i, all) =>
    i % 4 < 2 && all[i + 1]
      ? [`<path d="M${point}L${all[i + 1]}" stroke-width="${0.6 + (i / 59) ** 2 * 11}"/>`]
      : [],
  )
  // The square of `i` spaces the fields like the road: their bases are at 406, 430, 502 and 622.
  // The nearest has no trees, which would stand large in front of the road's sides.
  const fields = c.repeat(4, (i) => {
    const outline = c.terrainOutline(horizon + 6 + i * i * 24, 13 + i * 7, 0.15)
    return (
      c.fillBelow(
        outline,
        c.colorAtDistance(0.74 - i * 0.15, mixColors(c.palette.land, '#7a9a4a', 0.35)),
        c.colorAtDistance(0.6 - i * 0.15),
      ) + (i < 3 ? c.firTrees(outline, 12, 22 + i * 22, c.colorAtDistance(0.45 - i * 0.12)) : '')
    )
  })
  // One edge runs towards the viewer and the other, reversed, back to the horizon. Without
  // `reverse` the outline would cross itself.
  return [
    c.sky(horizon + 60),
    c.sun(sunX, horizon - 54, 52),
    c.clouds(6, 190, 120),
    c.fillBelow(c.terrainOutline(horizon - 24, 44, 0.85), c.colorAtDistance(0.82)),
    ...fields,
    `<path d="M${lineAlongRoad(-1).join('L')}L${lineAlongRoad(1).reverse().join('L')}Z" fill="${c.colorAtDistance(0.2)}"/><g stroke="#ffeec8" opacity=".85">${dashes.join('')}</g>`,
    c.glow(sunX, horizon - 54, 520, c.palette.sun, 0.3),
  ].join('')
}

/** Abstract shapes, for topics that no other scene fits. */
function forms(c: SceneCanvas): string {
  const palette = pickRandom(
    [
      ['#f4ead8', '#e4572e', '#17324d', '#f3a712', '#76b0a8'],
      ['#1c1b3a', '#ff9bec', '#5e57fe', '#00d4fd', '#ffe9a8'],
      ['#efe3dd', '#2b4c4f', '#d96c5f', '#f0b67f', '#7d84b2'],
      ['#12343b', '#e1b382', '#c89666', '#f6f1e7', '#2d545e'],
    ],
    c.random,
  )
  // The first color is for the ground, the other four are for the shapes.
  const [ground, ...colors] = palette
  const size = 200
  const tiles = c.repeat(24, (i) => {
    const color = () => colors[Math.floor(c.random() * colors.length)]!
    // Tiles turn one after the other in a scattered order: as 7 and 24 share no factor, each of
    // the 24 has its own delay. Tile 1 waits 7 × 0.16 = 1.12 and so turns from time 1.24 to 2.36.
    // Limiting the value to 0–1 keeps it still before and after.
    const progress = Math.min(1, Math.max(0, c.time * 0.9 - ((i * 7) % 24) * 0.16))
    // Starts at a random quarter turn and adds one more, eased so that it begins and ends slowly.
    const rotation = (Math.floor(c.random() * 4) + progress * progress * (3 - 2 * progress)) * 90
    const half = size / 2
    // All shapes are built for every tile before one is picked, so each tile uses the same number
    // of draws. Adding a shape or another `color()` changes the pattern for existing seeds. The
    // empty one leaves the ground visible.
    const shapes = [
      `<path d="M-${half}-${half}A${size} ${size} 0 0 1 ${half} ${half}H-${half}Z" fill="${color()}"/>`,
      `<circle r="${half}" fill="${color()}"/><circle r="${half * 0.5}" fill="${color()}"/>`,
      `<path d="M-${half}-${half}H${half}L-${half} ${half}Z" fill="${color()}"/>`,
      `<path d="M-${half} 0A${half} ${half} 0 0 1 ${half} 0Z" fill="${color()}"/><path d="M-${half} ${half}A${half} ${half} 0 0 1 ${half} ${half}Z" fill="${color()}"/>`,
      c
        .repeat(
          5,
          (line) =>
            `<rect x="-${half}" y="${-half + line * 40}" width="${size}" height="20" fill="${colors[i % 4]}"/>`,
        )
        .join(''),
      `<rect x="-${half}" y="-${half}" width="${size}" height="${size}" fill="${color()}"/><circle cx="${half}" cy="${half}" r="${half}" fill="${ground}"/>`,
      '',
    ]
    // The clip is on the outer group, which doesn't turn, so a turning shape never reaches into
    // the next tile. Each tile needs its own id for it.
    return `<g transform="translate(${(i % 6) * size + half} ${Math.floor(i / 6) * size + half})"><clipPath id="c${i}"><path d="M-${half}-${half}h${size}v${size}h-${size}Z"/></clipPath><g clip-path="url(#c${i})"><g transform="rotate(${rotation})">${pickRandom(shapes, c.random)}</g></g></g>`
  })
  return `<rect width="${canvasWidth}" height="${canvasHeight}" fill="${ground}"/>${tiles.join('')}`
}

/** Soft hills and flowers under a wide sky, as a background for figures. */
function meadow(c: SceneCanvas): string {
  const sunX = c.randomBetween(330, 870)
  // Three hills come nearer with bases at 470, 536 and 602 and get flatter. Trees stand on the
  // first two only, which leaves the front free for figures.
  const hills = c.repeat(3, (i) => {
    const outline = c.terrainOutline(470 + i * 66, 46 - i * 10, 0.12)
    const green = mixColors(
      c.palette.land,
      pickRandom(['#6f9b4f', '#4d8a63', '#8aa352'], c.random),
      c.palette.lamp ? 0.25 : 0.6,
    )
    return (
      c.fillBelow(
        outline,
        c.colorAtDistance(0.62 - i * 0.2, green),
        c.colorAtDistance(0.45 - i * 0.18, green),
      ) + (i < 2 ? c.firTrees(outline, 16, 34 + i * 26, c.colorAtDistance(0.5 - i * 0.2)) : '')
    )
  })
  const petals = [c.palette.accent, '#fff3dc', '#f4bb3c', '#f2a0c0']
  const flowers = c.repeat(90, () => {
    // One value sets both place and size, so flowers further down are also bigger: from radius 1.5
    // at y = 610 to 5.5 at 700.
    const near = c.random()
    return `<circle cx="${c.randomBetween(0, canvasWidth)}" cy="${610 + near * 90}" r="${1.5 + near * 4}" fill="${pickRandom(petals, c.random)}"/>`
  })
  return [
    c.sky(),
    c.sun(sunX, c.randomBetween(200, 330), 60),
    c.clouds(6, 220, 130),
    ...hills,
    ...flowers,
  ].join('')
}

/** A plain room with a spotlight for one thing. */
function studio(c: SceneCanvas): string {
  const wall = mixColors(c.palette.air, '#fff4e6', c.palette.lamp ? 0.1 : 0.45)
  const floor = 610
  const confetti = c.repeat(34, () => {
    const color = pickRandom(
      [c.palette.accent, '#ffffff', c.palette.sun, mixColors(c.palette.water, '#ffffff', 0.4)],
      c.random,
    )
    // Each piece falls at its own speed. The speed is drawn even when the time is 0, so all
    // moments of a film have the same confetti.
    const [x, y] = [
      c.randomBetween(0, canvasWidth),
      c.randomBetween(70, floor - 60) + c.time * c.randomBetween(3, 12),
    ]
    return `<rect x="${x}" y="${y}" width="${c.randomBetween(8, 20)}" height="${c.randomBetween(5, 9)}" rx="3" transform="rotate(${c.randomBetween(0, 180)} ${x} ${y})" fill="${color}" opacity=".75"/>`
  })
  // The floor comes after the confetti and hides the pieces that have fallen below its edge.
  return [
    c.gradientRect(0, 0, canvasWidth, canvasHeight, [[mixColors(wall, c.palette.land, 0.12)], [wall]]),
    `<circle cx="600" cy="420" r="292" fill="${c.palette.sun}" opacity=".5"/><circle cx="600" cy="420" r="232" fill="${c.palette.sun}" opacity=".55"/>`,
    ...confetti,
    c.gradientRect(0, floor, canvasWidth, canvasHeight - floor, [
      [mixColors(wall, c.palette.accent, 0.42)],
      [mixColors(wall, c.palette.land, 0.4)],
    ]),
  ].join('')
}

/**
 * A new scene has to be entered here to be found by name. `satisfies` checks the functions but
 * keeps the exact keys, from which `SceneName` is made; `films` also has one entry for each key.
 */
export const scenes = {
  mountains,
  coast,
  city,
  train,
  table,
  plants,
  cat,
  northernLights,
  desk,
  road,
  forms,
  meadow,
  studio,
} satisfies Record<string, DrawScene>
export type SceneName = keyof typeof scenes
