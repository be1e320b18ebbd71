// Draws the pictures and films of the stand-in's games anew: npx tsx scripts/games/renderImages.ts [name …], when they have
// changed. It needs ffmpeg, which nothing else does, so what it makes is kept in the repository.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { palettes } from '../../backend/assistant/pictures/Palette'
import { canvasHeight, canvasWidth, SvgCanvas } from '../../backend/assistant/pictures/SvgCanvas'
import { seededRandom } from '../../backend/assistant/pictures/seededRandom'
import { games } from '../../backend/games/catalogue'
import { drawPortrait } from './drawPortrait'
import { gameImages } from './gameImages'
import { drawWanderer, locations } from './locations'

const mediaFolder = new URL('../../backend/games/media/', import.meta.url).pathname
const videoFiles = { 'the-light': 'the-light.mp4', 'night-tram': 'last-tram.mp4' }
/** They only move behind the story, again and again. */
const backgroundVideos = ['dark-lamp', 'the-halcyon']
const [seconds, filmRate] = [7, 24]
/** Not every Chromium can decode H.264. */
const vp9Options = ['-c:v', 'libvpx-vp9', '-b:v', '0', '-pix_fmt', 'yuv420p', '-movflags', '+faststart']
/** The end of a scene fades into its beginning, for one second. */
const loopFilter =
  'split[a][b];[a]trim=1,setpts=PTS-STARTPTS[body];[b]trim=end=1,setpts=PTS-STARTPTS[head];[body][head]xfade=duration=1:offset=6'

/**
 * A card's picture moves there and back again, and comes a little nearer. As large as the catalogue shows it on a phone
 * with three dots a point.
 */
const cardVideo = { seconds: 8, frameRate: 12, scale: 0.88 }

function* cardFrames(name: string) {
  const { seconds, frameRate, scale } = cardVideo
  // Behind somebody's head a street comes too near.
  const reach = gameImages[name]!.character ? 0.5 : 2
  for (let i = 0; i < seconds * frameRate; i++) {
    const turn = i / (seconds * frameRate)
    const isBlinking = [5, 6, 62, 63].includes(i)
    const way = 1 - Math.cos(2 * Math.PI * turn)
    yield renderFrame(name, scale, reach * way, {
      zoom: 1 + way * 0.03,
      isBlinking,
      more: drawSparks(name, turn),
    })
  }
}

/** They rise in front of it, each once in a turn. */
function drawSparks(name: string, turn: number): string {
  const chance = seededRandom(`sparks of ${name}`)
  const drawn = Array.from({ length: 12 }, () => {
    const [x, start, size, drift] = [320 + chance() * 560, chance(), 2 + chance() * 3, chance() * 70 - 35]
    const risen = (turn + start) % 1
    const at = `cx="${x + drift * Math.sin(Math.PI * risen)}" cy="${780 - 580 * risen}"`
    return `<circle ${at} r="${size}" opacity="${0.9 * Math.sin(Math.PI * risen)}"/>`
  })
  return `<g fill="#ffe7b0">${drawn.join('')}</g>`
}

const hasCard = (name: string) => games.some(({ id }) => id === name)

/** The lower part of a card holds its name: a face is above it. */
const raisePortrait = (person: string) => `<g transform="matrix(1.1 0 0 1.1 -60 -125)">${person}</g>`

function renderFrame(
  name: string,
  scale: number,
  time = 0,
  { zoom = 1, isBlinking = false, more = '' } = {},
) {
  const { location, lightIndex, character, hasWanderer } = gameImages[name]!
  const canvas = new SvgCanvas(palettes[lightIndex]!, seededRandom(name), time)
  const back = locations[location](canvas)
  const person = character ? drawPortrait(canvas, character, isBlinking) : ''
  const parts = [
    back,
    hasCard(name) ? raisePortrait(person) : person,
    hasWanderer ? drawWanderer(canvas, 600, 752, 120) : '',
    more,
  ]
  const [x, y] = [canvasWidth, canvasHeight].map((length) => (length * (1 - 1 / zoom)) / 2)
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${x} ${y} ${canvasWidth / zoom} ${canvasHeight / zoom}">${parts.join('')}</svg>`
  return new Resvg(svg, { fitTo: { mode: 'width', value: canvasWidth * scale } }).render()
}

async function encodeFrames(
  frames: Iterable<ReturnType<typeof renderFrame>>,
  scale: number,
  options: string[],
  rate = filmRate,
) {
  const size = `${canvasWidth * scale}x${canvasHeight * scale}`
  const input = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', size, '-r', `${rate}`, '-i', '-']
  const ffmpeg = spawn('ffmpeg', ['-y', '-v', 'error', ...input, ...options], {
    stdio: ['pipe', 'inherit', 'inherit'],
  })
  for (const drawn of frames) {
    if (!ffmpeg.stdin.write(drawn.pixels)) await once(ffmpeg.stdin, 'drain')
    drawn.free()
  }
  ffmpeg.stdin.end()
  await once(ffmpeg, 'exit')
}

await initWasm(readFileSync(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))
const chosen = process.argv.slice(2)
for (const name of chosen.length ? chosen : Object.keys(gameImages)) {
  const isScene = backgroundVideos.includes(name)
  // Phones show the middle.
  const crop = ['-vf', 'crop=ih*0.75:ih', '-frames:v', '1', '-c:v', 'libwebp', '-quality', '80']
  if (!isScene) await encodeFrames([renderFrame(name, 1.25)], 1.25, [...crop, `${mediaFolder}${name}.webp`])
  if (hasCard(name)) {
    const options = ['-vf', 'crop=ih*0.75:ih', ...vp9Options, '-crf', '34', '-cpu-used', '3', '-g', '200']
    await encodeFrames(
      cardFrames(name),
      cardVideo.scale,
      [...options, `${mediaFolder}${name}.mp4`],
      cardVideo.frameRate,
    )
  }
  const film = isScene ? `${name}.mp4` : videoFiles[name as keyof typeof videoFiles]
  if (film) {
    const frames = function* () {
      for (let i = 0; i < (seconds + Number(isScene)) * filmRate; i++)
        yield renderFrame(name, 1.2, i / filmRate)
    }
    const crop = isScene ? `crop=540:960,${loopFilter}` : 'crop=540:960'
    await encodeFrames(frames(), 1.2, ['-vf', crop, ...vp9Options, '-crf', '36', mediaFolder + film])
  }
  console.log(name)
}
