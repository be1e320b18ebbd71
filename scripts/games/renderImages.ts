// Renders the images and videos of the demo games: npx tsx scripts/games/renderImages.ts [name …]
// Needs ffmpeg, so the results are kept in the repository.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { palettes } from '../../backend/assistant/pictures/Palette'
import { canvasHeight, canvasWidth, SceneCanvas } from '../../backend/assistant/pictures/SceneCanvas'
import { seededRandom } from '../../backend/assistant/pictures/seededRandom'
import { games } from '../../backend/games/catalog'
import { drawLocation, drawWanderer } from './drawLocation'
import { drawPortrait } from './drawPortrait'
import { gameImages } from './gameImages'

const mediaFolder = new URL('../../backend/games/media/', import.meta.url).pathname
const videoFiles = { 'the-light': 'the-light.mp4', 'night-tram': 'last-tram.mp4' }
/** Looped behind the story. These have no still image. */
const backgroundVideos = ['dark-lamp', 'the-halcyon']
const [videoSeconds, videoFrameRate] = [7, 24]
/** VP9, because not every Chromium can decode H.264. */
const vp9Options = ['-c:v', 'libvpx-vp9', '-b:v', '0', '-pix_fmt', 'yuv420p', '-movflags', '+faststart']
/** Crossfades the last second into the first one, so that the video loops seamlessly. */
const loopFilter =
  'split[a][b];[a]trim=1,setpts=PTS-STARTPTS[body];[b]trim=end=1,setpts=PTS-STARTPTS[head];[body][head]xfade=duration=1:offset=6'

/**
 * A game card's image moves back and forth and zooms in a little. The scale fits the card's size in the catalog on
 * phones with a device pixel ratio of 3.
 */
const cardVideo = { seconds: 8, frameRate: 12, scale: 0.88 }

function* cardFrames(name: string) {
  const { seconds, frameRate, scale } = cardVideo
  // Slower behind a portrait, where the tram would come too close.
  const speed = gameImages[name]!.character ? 0.5 : 2
  for (let i = 0; i < seconds * frameRate; i++) {
    const progress = i / (seconds * frameRate)
    const isBlinking = [5, 6, 62, 63].includes(i)
    const swing = 1 - Math.cos(2 * Math.PI * progress)
    yield renderFrame(name, scale, speed * swing, {
      zoom: 1 + swing * 0.03,
      isBlinking,
      foreground: drawSparks(name, progress),
    })
  }
}

/** Sparks that rise in front of the image, each once per loop. */
function drawSparks(name: string, progress: number): string {
  const random = seededRandom(`sparks of ${name}`)
  const sparks = Array.from({ length: 12 }, () => {
    const [x, start, size, drift] = [320 + random() * 560, random(), 2 + random() * 3, random() * 70 - 35]
    const height = (progress + start) % 1
    const center = `cx="${x + drift * Math.sin(Math.PI * height)}" cy="${780 - 580 * height}"`
    return `<circle ${center} r="${size}" opacity="${0.9 * Math.sin(Math.PI * height)}"/>`
  })
  return `<g fill="#ffe7b0">${sparks.join('')}</g>`
}

const hasCard = (name: string) => games.some(({ id }) => id === name)

/** Moves the face up, because the lower part of a card shows the game's name. */
const raisePortrait = (portrait: string) => `<g transform="matrix(1.1 0 0 1.1 -60 -125)">${portrait}</g>`

function renderFrame(
  name: string,
  scale: number,
  time = 0,
  { zoom = 1, isBlinking = false, foreground = '' } = {},
) {
  const { location, lightIndex, character, hasWanderer } = gameImages[name]!
  const canvas = new SceneCanvas(palettes[lightIndex]!, seededRandom(name), time)
  const background = drawLocation[location](canvas)
  const portrait = character ? drawPortrait(canvas, character, isBlinking) : ''
  const parts = [
    background,
    hasCard(name) ? raisePortrait(portrait) : portrait,
    hasWanderer ? drawWanderer(canvas, 600, 752, 120) : '',
    foreground,
  ]
  const [x, y] = [canvasWidth, canvasHeight].map((length) => (length * (1 - 1 / zoom)) / 2)
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${x} ${y} ${canvasWidth / zoom} ${canvasHeight / zoom}">${parts.join('')}</svg>`
  return new Resvg(svg, { fitTo: { mode: 'width', value: canvasWidth * scale } }).render()
}

async function encodeFrames(
  frames: Iterable<ReturnType<typeof renderFrame>>,
  scale: number,
  options: string[],
  frameRate = videoFrameRate,
) {
  const size = `${canvasWidth * scale}x${canvasHeight * scale}`
  const input = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', size, '-r', `${frameRate}`, '-i', '-']
  const ffmpeg = spawn('ffmpeg', ['-y', '-v', 'error', ...input, ...options], {
    stdio: ['pipe', 'inherit', 'inherit'],
  })
  for (const image of frames) {
    if (!ffmpeg.stdin.write(image.pixels)) await once(ffmpeg.stdin, 'drain')
    image.free()
  }
  ffmpeg.stdin.end()
  await once(ffmpeg, 'exit')
}

await initWasm(readFileSync(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))
const requestedNames = process.argv.slice(2)
for (const name of requestedNames.length ? requestedNames : Object.keys(gameImages)) {
  const isBackgroundVideo = backgroundVideos.includes(name)
  // Phones only show the middle.
  const imageOptions = ['-vf', 'crop=ih*0.75:ih', '-frames:v', '1', '-c:v', 'libwebp', '-quality', '80']
  if (!isBackgroundVideo)
    await encodeFrames([renderFrame(name, 1.25)], 1.25, [...imageOptions, `${mediaFolder}${name}.webp`])
  if (hasCard(name)) {
    const options = ['-vf', 'crop=ih*0.75:ih', ...vp9Options, '-crf', '34', '-cpu-used', '3', '-g', '200']
    await encodeFrames(
      cardFrames(name),
      cardVideo.scale,
      [...options, `${mediaFolder}${name}.mp4`],
      cardVideo.frameRate,
    )
  }
  const videoFile = isBackgroundVideo ? `${name}.mp4` : videoFiles[name as keyof typeof videoFiles]
  if (videoFile) {
    const frames = function* () {
      // `loopFilter` needs another second for the crossfade.
      for (let i = 0; i < (videoSeconds + Number(isBackgroundVideo)) * videoFrameRate; i++)
        yield renderFrame(name, 1.2, i / videoFrameRate)
    }
    const crop = isBackgroundVideo ? `crop=540:960,${loopFilter}` : 'crop=540:960'
    await encodeFrames(frames(), 1.2, ['-vf', crop, ...vp9Options, '-crf', '36', mediaFolder + videoFile])
  }
  console.log(name)
}
