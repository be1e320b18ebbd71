// Films what the plans bring, for the membership page: npx tsx scripts/renderPlanVideos.ts, when it has changed. Beside each
// film lies its first picture.
import { writeFileSync } from 'node:fs'
import { Resvg } from '@resvg/resvg-wasm'
import { PhotonImage } from '@silvia-odwyer/photon-node'
import { renderScene } from '../backend/assistant/pictures/renderScene'
import type { SceneName } from '../backend/assistant/pictures/scenes'
import { encodeVideo } from './encodeVideo'

const ease = (t: number) => (t <= 0 ? 0 : t >= 1 ? 1 : t * t * (3 - 2 * t))
/** From 0 to 1 between two moments. */
const progressBetween = (time: number, from: number, to: number) => ease((time - from) / (to - from))

/** A painted scene within another drawing. */
function embedScene(
  name: SceneName,
  words: string,
  id: string,
  [x, y, w, h]: number[],
  time = 0,
  radius = 0,
): string {
  const painted = renderScene(name, words, { ratio: w! / h!, time })
    .replaceAll('id="g', `id="${id}g`)
    .replaceAll('url(#g', `url(#${id}g`)
    .replace(
      /width="[\d.]+" height="[\d.]+"/,
      `x="${x}" y="${y}" width="${w}" height="${h}" preserveAspectRatio="xMidYMid slice"`,
    )
  return `<clipPath id="${id}c"><rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${radius}"/></clipPath><g clip-path="url(#${id}c)">${painted}</g>`
}

const drawBackground = (w: number, h: number, time: number) => {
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

/** Writing that appears from left to right, line after line. */
const drawTextLines = (
  x: number,
  y: number,
  widths: number[],
  gap: number,
  thick: number,
  written: number,
  color: string,
) =>
  widths
    .map((width, index) => {
      const shown = Math.min(1, Math.max(0, written * widths.length - index)) * width
      return shown > thick
        ? `<rect x="${x}" y="${y + index * gap}" width="${shown}" height="${thick}" rx="${thick / 2}" fill="${color}"/>`
        : ''
    })
    .join('')

/** Pages of a deck, each writing itself and making room for the next. */
function drawSlides(time: number): string {
  const names: SceneName[] = ['train', 'mountains', 'table']
  const pages = names.map((name, index) => {
    const begin = index * 2.1
    const [arrives, leaves] = [
      progressBetween(time, begin, begin + 0.7),
      progressBetween(time, begin + 2.1, begin + 2.8),
    ]
    if (!arrives) return ''
    const last = index === names.length - 1 ? 0 : leaves
    const [x, y] = [160 + (1 - arrives) * 820 - last * 60, 90 - last * 34]
    const size = 1 - last * 0.09
    const written = progressBetween(time, begin + 0.5, begin + 1.8)
    return `<g transform="translate(${x + 320 * (1 - size)} ${y}) scale(${size})">
      <rect x="6" y="14" width="640" height="360" rx="22" fill="#000" opacity=".3"/><rect width="640" height="360" rx="22" fill="#fff"/>
      ${embedScene(name, 'slides', `s${index}`, [330, 24, 286, 312], time, 14)}
      <rect x="36" y="52" width="${64 * written}" height="12" rx="6" fill="#cb53ba"/>
      ${drawTextLines(36, 88, [240, 176], 42, 26, written, '#1a2350')}
      ${drawTextLines(36, 200, [250, 232, 246, 150], 30, 12, written, '#b9bfda')}
      <rect width="640" height="360" rx="22" fill="#0d1a44" opacity="${last * 0.6}"/></g>`
  })
  const page = Math.min(2, Math.floor(time / 2.1))
  const dots = names.map(
    (_, i) => `<circle cx="${456 + i * 24}" cy="496" r="6" fill="#fff" opacity="${i === page ? 1 : 0.3}"/>`,
  )
  return pages.join('') + dots.join('')
}

/** Sources fly in, and a report grows out of them. */
function drawResearch(time: number): string {
  const report = progressBetween(time, 1.6, 2.4)
  const written = progressBetween(time, 2, 6.4)
  const sources = Array.from({ length: 6 }, (_, index) => {
    const arrives = progressBetween(time, index * 0.22, index * 0.22 + 0.7)
    const joins = progressBetween(time, 1.5 + index * 0.55, 2.4 + index * 0.55)
    const [column, row] = [index % 2, Math.floor(index / 2)]
    const x = 70 + column * 172 + joins * (560 - column * 172)
    const y = 70 + row * 138 + (1 - arrives) * 60 + joins * (130 - row * 60)
    const size = 1 - joins * 0.7
    return `<g transform="translate(${x} ${y}) scale(${size})" opacity="${arrives * (1 - joins)}">
      <rect width="152" height="118" rx="16" fill="#253250"/><rect x="16" y="18" width="22" height="22" rx="7" fill="${['#00d4fd', '#8d87ff', '#ff9bec', '#2fce8a', '#ffc24b', '#5e57fe'][index]}"/>
      ${drawTextLines(48, 24, [84], 0, 10, 1, '#b9c0d4')}${drawTextLines(16, 60, [120, 104, 64], 17, 8, 1, '#5b688f')}</g>`
  })
  const up = progressBetween(time, 4.6, 6.2) * 120
  return `${sources.join('')}<clipPath id="sheet"><rect width="400" height="450" rx="22"/></clipPath>
    <g transform="translate(${480 - (1 - report) * 40 - progressBetween(time, 4.6, 6.2) * 200} 46)" opacity="${report}"><rect x="6" y="14" width="400" height="450" rx="22" fill="#000" opacity=".3"/>
    <g clip-path="url(#sheet)"><rect width="400" height="450" fill="#fff"/><g transform="translate(0 ${-up})">
      ${drawTextLines(32, 36, [290, 200], 36, 22, written * 4, '#1a2350')}
      ${embedScene('northernLights', 'research', 'r', [32, 116, 336, 150], time, 14)}
      ${drawTextLines(32, 290, [336, 318, 330, 210], 24, 11, written * 2.2, '#b9bfda')}
      <path d="M32 500V${500 - 60 * written}h54v${60 * written}zM104 500V${500 - 96 * written}h54v${96 * written}zM176 500V${500 - 42 * written}h54v${42 * written}zM248 500V${500 - 120 * written}h54v${120 * written}z" fill="url(#main)"/>
      ${drawTextLines(32, 526, [336, 300], 24, 11, written * 1.2, '#b9bfda')}</g></g></g>`
}

/** A pencil sketch turns into a picture, and the picture begins to move. */
function drawPictures(time: number): string {
  const frame = [60, 150, 420, 600]
  const painted = progressBetween(time, 1, 3.4)
  const edge = 150 + 600 * painted
  const moving = Math.max(0, time - 3.4)
  const strokes =
    'M60 560q110-150 200-60t220-110M60 640q140-90 260-30t160-40M270 330m-52 0a52 52 0 1 0 104 0a52 52 0 1 0-104 0M330 470l36-70 36 70'
  const drawn = progressBetween(time, 0, 1.2) * 1900
  return `<rect x="66" y="166" width="420" height="600" rx="32" fill="#000" opacity=".3"/><rect x="60" y="150" width="420" height="600" rx="32" fill="#f6f4ff"/>
    <clipPath id="paper"><rect x="60" y="150" width="420" height="600" rx="32"/></clipPath>
    <path clip-path="url(#paper)" d="${strokes}" fill="none" stroke="#8d87ff" stroke-width="7" stroke-linecap="round" stroke-dasharray="${drawn} 3000"/>
    <clipPath id="wet"><rect x="60" y="150" width="420" height="${Math.max(0.1, edge - 150)}"/></clipPath>
    <g clip-path="url(#wet)">${embedScene('coast', 'plans', 'p', frame, moving, 32)}</g>
    ${painted > 0 && painted < 1 ? `<rect x="44" y="${edge - 4}" width="452" height="8" rx="4" fill="url(#main)"/><circle cx="${270 + 200 * Math.sin(time * 9)}" cy="${edge}" r="17" fill="#fff"/>` : ''}
    <rect x="60" y="806" width="420" height="10" rx="5" fill="#fff" opacity=".2"/><rect x="60" y="806" width="${Math.max(10, 420 * progressBetween(time, 3.4, 8))}" height="10" rx="5" fill="url(#main)" opacity="${progressBetween(time, 3.2, 3.6)}"/>`
}

const videos = {
  slides: { width: 960, height: 540, begin: 1.6, end: 7, content: drawSlides },
  research: { width: 960, height: 540, begin: 1.5, end: 8, content: drawResearch },
  pictures: { width: 540, height: 960, begin: 0.8, end: 8, content: drawPictures },
}

const folder = new URL('../backend/membership/media/', import.meta.url)
const chosen = process.argv.slice(2)
for (const [name, { width, height, begin, end, content }] of Object.entries(videos)) {
  if (chosen.length && !chosen.includes(name)) continue
  // It waits on its first picture until somebody plays it, so that one has to say something.
  const draw = (time: number) =>
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawBackground(width, height, time)}${content(begin + time)}</svg>`
  const path = new URL(`${name}.mp4`, folder).pathname
  await encodeVideo({ path, seconds: end - begin, width, height, drawFrame: draw })
  const { pixels } = new Resvg(draw(0), { fitTo: { mode: 'width', value: width } }).render()
  const still = new PhotonImage(new Uint8Array(pixels), width, height)
  writeFileSync(new URL(`${name}.jpg`, folder), still.get_bytes_jpeg(82))
  console.log(name)
}
