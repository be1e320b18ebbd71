// Renders the images and videos of the demo games: npx tsx scripts/games/renderImages.ts [name …]
// Needs ffmpeg, so the results are kept in the repository.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import sharp from 'sharp'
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
const storyVideo = { seconds: 7, frameRate: 24, width: 540, height: 960 }
/** VP9, because not every Chromium can decode H.264. */
const vp9Options = ['-c:v', 'libvpx-vp9', '-b:v', '0', '-pix_fmt', 'yuv420p', '-movflags', '+faststart']
/** Crossfades the last second into the first one, so that the video loops seamlessly. */
const loopFilter = `split[a][b];[a]trim=1,setpts=PTS-STARTPTS,fps=${storyVideo.frameRate}[body];[b]trim=end=1,setpts=PTS-STARTPTS,fps=${storyVideo.frameRate}[head];[body][head]xfade=duration=1:offset=6`

/**
 * A game card's image moves back and forth and zooms in a little. The size fits the card in the catalog on phones with
 * a device pixel ratio of 3.
 */
const cardVideo = { seconds: 8, frameRate: 12, width: 528, height: 704 }

function* cardFrames(name: string) {
  const { seconds, frameRate } = cardVideo
  // Slower behind a portrait, where the tram would come too close.
  const speed = gameImages[name]!.character ? 0.5 : 2
  for (let i = 0; i < seconds * frameRate; i++) {
    const progress = i / (seconds * frameRate)
    const isBlinking = [5, 6, 62, 63].includes(i)
    const swing = 1 - Math.cos(2 * Math.PI * progress)
    yield drawFrame(name, speed * swing, {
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

function drawFrame(name: string, time = 0, { zoom = 1, isBlinking = false, foreground = '' } = {}): string {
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
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${canvasWidth}" height="${canvasHeight}" viewBox="${x} ${y} ${canvasWidth / zoom} ${canvasHeight / zoom}">${parts.join('')}</svg>`
}

/** Crops the frames to the middle, because phones don't show the rest. */
async function encodeFrames(
  frames: Iterable<string>,
  { width, height, frameRate }: { width: number; height: number; frameRate: number },
  options: string[],
) {
  const size = `${width}x${height}`
  const input = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', size, '-r', `${frameRate}`, '-i', '-']
  const ffmpeg = spawn('ffmpeg', ['-y', '-v', 'error', ...input, ...options], {
    stdio: ['pipe', 'inherit', 'inherit'],
  })
  for (const frame of frames) {
    const image = sharp(Buffer.from(frame)).resize(width, height)
    if (!ffmpeg.stdin.write(await image.raw().toBuffer())) await once(ffmpeg.stdin, 'drain')
  }
  ffmpeg.stdin.end()
  await once(ffmpeg, 'exit')
}

const requestedNames = process.argv.slice(2)
for (const name of requestedNames.length ? requestedNames : Object.keys(gameImages)) {
  const isBackgroundVideo = backgroundVideos.includes(name)
  if (!isBackgroundVideo) {
    const image = sharp(Buffer.from(drawFrame(name))).resize(750, 1000)
    await image.webp({ quality: 80 }).toFile(`${mediaFolder}${name}.webp`)
  }
  if (hasCard(name)) {
    const options = [...vp9Options, '-crf', '34', '-cpu-used', '3', '-g', '200']
    await encodeFrames(cardFrames(name), cardVideo, [...options, `${mediaFolder}${name}.mp4`])
  }
  const videoFile = isBackgroundVideo ? `${name}.mp4` : videoFiles[name as keyof typeof videoFiles]
  if (videoFile) {
    const frames = function* () {
      // `loopFilter` needs another second for the crossfade.
      const frameCount = (storyVideo.seconds + Number(isBackgroundVideo)) * storyVideo.frameRate
      for (let i = 0; i < frameCount; i++) yield drawFrame(name, i / storyVideo.frameRate)
    }
    const filter = isBackgroundVideo ? ['-vf', loopFilter] : []
    await encodeFrames(frames(), storyVideo, [
      ...filter,
      ...vp9Options,
      '-crf',
      '36',
      mediaFolder + videoFile,
    ])
  }
  console.log(name)
}
