// Renders the videos on the membership page, each with its first frame as a poster:
// npx tsx scripts/renderPlanVideos.ts [name …]
import sharp from 'sharp'
import { renderScene } from '../backend/assistant/pictures/renderScene'
import type { SceneName } from '../backend/assistant/pictures/scenes'
import { encodeVideo } from './encodeVideo'

/**
 * Clamps to 0 and 1, with a smooth start and stop between them: 0.25 gives about 0.16, and 0.5
 * gives 0.5. The drawings rely on getting exactly 0 before a transition and exactly 1 after it.
 */
const ease = (t: number) => (t <= 0 ? 0 : t >= 1 ? 1 : t * t * (3 - 2 * t))
/** Eases from 0 to 1 between two times. */
const progressBetween = (time: number, from: number, to: number) => ease((time - from) / (to - from))

/** Embeds a scene in another SVG. The prefix keeps the ids of its gradients unique. */
function embedScene(
  name: SceneName,
  seed: string,
  idPrefix: string,
  [x, y, w, h]: number[],
  time = 0,
  radius = 0,
): string {
  // Ids that start with "g" and the references to them get the same prefix, or fills would point
  // to another scene's gradients. The last replacement changes only the first width and height it
  // finds, and adds the position there. The scene is rendered at the ratio of its frame, for
  // example 286 / 312 ≈ 0.92 on a slide.
  const svg = renderScene(name, seed, { ratio: w! / h!, time })
    .replaceAll('id="g', `id="${idPrefix}g`)
    .replaceAll('url(#g', `url(#${idPrefix}g`)
    .replace(
      /width="[\d.]+" height="[\d.]+"/,
      `x="${x}" y="${y}" width="${w}" height="${h}" preserveAspectRatio="xMidYMid slice"`,
    )
  // The clip path's id uses the prefix too, so each scene embedded in the same frame needs a
  // different one, such as s0, s1 and s2.
  return `<clipPath id="${idPrefix}c"><rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${radius}"/></clipPath><g clip-path="url(#${idPrefix}c)">${svg}</g>`
}

/**
 * Also defines the `main` gradient, which the drawings on top of it use. `time` counts from the
 * start of the video here, not from `begin`.
 */
const drawBackground = (w: number, h: number, time: number) => {
  // One sway takes 8 seconds. At 2 seconds it is 1, which puts the violet glow 30 units to the
  // right and the pink one 30 to the left.
  const sway = Math.sin((time / 8) * 2 * Math.PI)
  return `<defs>
    <linearGradient id="night" x2="1" y2="1"><stop stop-color="#0d1a44"/><stop offset="1" stop-color="#01071a"/></linearGradient>
    <linearGradient id="main" x2="1" y2="1"><stop stop-color="#00d4fd"/><stop offset="1" stop-color="#5e57fe"/></linearGradient>
    <radialGradient id="violet"><stop stop-color="#5e57fe" stop-opacity=".5"/><stop offset="1" stop-color="#5e57fe" stop-opacity="0"/></radialGradient>
    <radialGradient id="pink"><stop stop-color="#cb53ba" stop-opacity=".34"/><stop offset="1" stop-color="#cb53ba" stop-opacity="0"/></radialGradient>
  </defs><path fill="url(#night)" d="M0 0h${w}v${h}H0z"/>
  <circle cx="${w * 0.2 + sway * 30}" cy="${h * 0.2}" r="${w * 0.55}" fill="url(#violet)"/>
  <circle cx="${w * 0.85 - sway * 30}" cy="${h * 0.9}" r="${w * 0.5}" fill="url(#pink)"/>`
}

/** Bars that stand for lines of text and appear one after the other. All are visible once `progress` is 1. */
const drawTextLines = (
  x: number,
  y: number,
  widths: number[],
  gap: number,
  thickness: number,
  progress: number,
  color: string,
) =>
  widths
    .map((width, index) => {
      // Each line takes an equal share of the progress. With four lines, 0.375 × 4 = 1.5, so the
      // first is complete, the second is half as wide as it will be, and the others are hidden.
      // Progress above 1 is clamped, so callers can multiply it to finish early.
      const visibleWidth = Math.min(1, Math.max(0, progress * widths.length - index)) * width
      // A bar appears once it is wider than it is high, because its round ends need that much
      // room.
      return visibleWidth > thickness
        ? `<rect x="${x}" y="${y + index * gap}" width="${visibleWidth}" height="${thickness}" rx="${thickness / 2}" fill="${color}"/>`
        : ''
    })
    .join('')

/** Slides that fill with text, one after the other. */
function drawSlides(time: number): string {
  const sceneNames: SceneName[] = ['train', 'mountains', 'table']
  const slides = sceneNames.map((name, index) => {
    // A slide starts every 2.1 seconds. The slide before it leaves during the same 0.7 seconds in
    // which the new one enters, so the two overlap.
    const begin = index * 2.1
    const [entrance, exit] = [
      progressBetween(time, begin, begin + 0.7),
      progressBetween(time, begin + 2.1, begin + 2.8),
    ]
    if (!entrance) return ''
    // The last slide stays, because none follows to cover it.
    const exitProgress = index === sceneNames.length - 1 ? 0 : exit
    // Enters from x = 980, just outside the 960 wide picture, and stops at 160. On leaving, it
    // moves 60 to the left and 34 up.
    const [x, y] = [160 + (1 - entrance) * 820 - exitProgress * 60, 90 - exitProgress * 34]
    const scale = 1 - exitProgress * 0.09
    const textProgress = progressBetween(time, begin + 0.5, begin + 1.8)
    // Scaling works from the left edge, so x is corrected by half of the lost width to shrink
    // around the middle of the 640 wide card. At a scale of 0.91 that is 28.8.
    return `<g transform="translate(${x + 320 * (1 - scale)} ${y}) scale(${scale})">
      <rect x="6" y="14" width="640" height="360" rx="22" fill="#000" opacity=".3"/><rect width="640" height="360" rx="22" fill="#fff"/>
      ${embedScene(name, 'slides', `s${index}`, [330, 24, 286, 312], time, 14)}
      <rect x="36" y="52" width="${64 * textProgress}" height="12" rx="6" fill="#cb53ba"/>
      ${drawTextLines(36, 88, [240, 176], 42, 26, textProgress, '#1a2350')}
      ${drawTextLines(36, 200, [250, 232, 246, 150], 30, 12, textProgress, '#b9bfda')}
      <rect width="640" height="360" rx="22" fill="#0d1a44" opacity="${exitProgress * 0.6}"/></g>`
  })
  // The limit matters at the end of the video: 7 / 2.1 rounds down to 3, but the last dot has
  // index 2.
  const current = Math.min(2, Math.floor(time / 2.1))
  const dots = sceneNames.map(
    (_, i) =>
      `<circle cx="${456 + i * 24}" cy="496" r="6" fill="#fff" opacity="${i === current ? 1 : 0.3}"/>`,
  )
  return slides.join('') + dots.join('')
}

/** Web pages fly in and turn into a report. */
function drawResearch(time: number): string {
  const reportOpacity = progressBetween(time, 1.6, 2.4)
  const textProgress = progressBetween(time, 2, 6.4)
  const sources = Array.from({ length: 6 }, (_, index) => {
    const entrance = progressBetween(time, index * 0.22, index * 0.22 + 0.7)
    // Pages merge one by one, 0.55 seconds apart. The first is gone at 2.4, when the report is
    // fully visible, and the last at 5.15.
    const merge = progressBetween(time, 1.5 + index * 0.55, 2.4 + index * 0.55)
    const [column, row] = [index % 2, Math.floor(index / 2)]
    // The column cancels out as `merge` reaches 1, so both columns end at x = 630. Rows only move
    // closer together, from 138 to 78 apart.
    const x = 70 + column * 172 + merge * (560 - column * 172)
    const y = 70 + row * 138 + (1 - entrance) * 60 + merge * (130 - row * 60)
    const scale = 1 - merge * 0.7
    return `<g transform="translate(${x} ${y}) scale(${scale})" opacity="${entrance * (1 - merge)}">
      <rect width="152" height="118" rx="16" fill="#253250"/><rect x="16" y="18" width="22" height="22" rx="7" fill="${['#00d4fd', '#8d87ff', '#ff9bec', '#2fce8a', '#ffc24b', '#5e57fe'][index]}"/>
      ${drawTextLines(48, 24, [84], 0, 10, 1, '#b9c0d4')}${drawTextLines(16, 60, [120, 104, 64], 17, 8, 1, '#5b688f')}</g>`
  })
  // The content ends at 526 + 24 + 11 = 561. Scrolled by 120 it ends at 441, just inside the 450
  // high sheet.
  const scrollOffset = progressBetween(time, 4.6, 6.2) * 120
  // The sheet slides from x = 440 to 480 while fading in, then to 280, which centers its 400 units
  // in 960. Clipping is on the group outside the scrolled one, so the sheet's edges stay put. The
  // factors on `textProgress` set when each block is complete: the heading at a quarter of it, the
  // last lines at about 0.83.
  return `${sources.join('')}<clipPath id="sheet"><rect width="400" height="450" rx="22"/></clipPath>
    <g transform="translate(${480 - (1 - reportOpacity) * 40 - progressBetween(time, 4.6, 6.2) * 200} 46)" opacity="${reportOpacity}"><rect x="6" y="14" width="400" height="450" rx="22" fill="#000" opacity=".3"/>
    <g clip-path="url(#sheet)"><rect width="400" height="450" fill="#fff"/><g transform="translate(0 ${-scrollOffset})">
      ${drawTextLines(32, 36, [290, 200], 36, 22, textProgress * 4, '#1a2350')}
      ${embedScene('northernLights', 'research', 'r', [32, 116, 336, 150], time, 14)}
      ${drawTextLines(32, 290, [336, 318, 330, 210], 24, 11, textProgress * 2.2, '#b9bfda')}
      <path d="M32 500V${500 - 60 * textProgress}h54v${60 * textProgress}zM104 500V${500 - 96 * textProgress}h54v${96 * textProgress}zM176 500V${500 - 42 * textProgress}h54v${42 * textProgress}zM248 500V${500 - 120 * textProgress}h54v${120 * textProgress}z" fill="url(#main)"/>
      ${drawTextLines(32, 526, [336, 300], 24, 11, textProgress * 1.2, '#b9bfda')}</g></g></g>`
}

/** A pencil sketch is painted over, and the painting starts to move. */
function drawPictures(time: number): string {
  // The same numbers are repeated in the paper, both clip paths and the brush below, so they have
  // to change together.
  const frame = [60, 150, 420, 600]
  const paintProgress = progressBetween(time, 1, 3.4)
  const brushY = 150 + 600 * paintProgress
  // The scene stands still until the painting is finished at 3.4 seconds, then plays from its
  // beginning.
  const sceneTime = Math.max(0, time - 3.4)
  const strokes =
    'M60 560q110-150 200-60t220-110M60 640q140-90 260-30t160-40M270 330m-52 0a52 52 0 1 0 104 0a52 52 0 1 0-104 0M330 470l36-70 36 70'
  // The strokes seem to be drawn because a single dash grows along them. The gap of 3000 has to be
  // longer than the strokes, or a second dash would show.
  const drawnLength = progressBetween(time, 0, 1.2) * 1900
  return `<rect x="66" y="166" width="420" height="600" rx="32" fill="#000" opacity=".3"/><rect x="60" y="150" width="420" height="600" rx="32" fill="#f6f4ff"/>
    <clipPath id="paper"><rect x="60" y="150" width="420" height="600" rx="32"/></clipPath>
    <path clip-path="url(#paper)" d="${strokes}" fill="none" stroke="#8d87ff" stroke-width="7" stroke-linecap="round" stroke-dasharray="${drawnLength} 3000"/>
    <clipPath id="wet"><rect x="60" y="150" width="420" height="${Math.max(0.1, brushY - 150)}"/></clipPath>
    <g clip-path="url(#wet)">${embedScene('coast', 'plans', 'p', frame, sceneTime, 32)}</g>
    ${paintProgress > 0 && paintProgress < 1 ? `<rect x="44" y="${brushY - 4}" width="452" height="8" rx="4" fill="url(#main)"/><circle cx="${270 + 200 * Math.sin(time * 9)}" cy="${brushY}" r="17" fill="#fff"/>` : ''}
    <rect x="60" y="806" width="420" height="10" rx="5" fill="#fff" opacity=".2"/><rect x="60" y="806" width="${Math.max(10, 420 * progressBetween(time, 3.4, 8))}" height="10" rx="5" fill="url(#main)" opacity="${progressBetween(time, 3.2, 3.6)}"/>`
}

/**
 * `begin` and `end` are times on the drawing's own timeline, so `slides` lasts 7 − 1.6 = 5.4
 * seconds. The drawings use fixed coordinates that fit these sizes. Each key is also the file name
 * and the name to pass on the command line.
 */
const videos = {
  slides: { width: 960, height: 540, begin: 1.6, end: 7, content: drawSlides },
  research: { width: 960, height: 540, begin: 1.5, end: 8, content: drawResearch },
  pictures: { width: 540, height: 960, begin: 0.8, end: 8, content: drawPictures },
}

const folder = new URL('../backend/membership/media/', import.meta.url)
const requestedNames = process.argv.slice(2)
for (const [name, { width, height, begin, end, content }] of Object.entries(videos)) {
  if (requestedNames.length && !requestedNames.includes(name)) continue
  // Starts at `begin`, because the first frame is the video's poster and must not be empty.
  const drawFrame = (time: number) =>
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawBackground(width, height, time)}${content(begin + time)}</svg>`
  const path = new URL(name, folder).pathname
  await encodeVideo({ path: `${path}.mp4`, seconds: end - begin, width, height, drawFrame })
  // The poster comes from the same function as the video, at time 0, so it matches the first
  // frame.
  await sharp(Buffer.from(drawFrame(0)))
    .jpeg({ quality: 82 })
    .toFile(`${path}.jpg`)
  console.log(name)
}
