// Draws the pictures and films of the stand-in's games anew: npx tsx scripts/games/draw.ts [name …], when they have
// changed. It needs ffmpeg, which nothing else does, so what it makes is kept in the repository.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { Canvas, height, width } from '../../backend/assistant/pictures/Canvas'
import { chanceOf } from '../../backend/assistant/pictures/chance'
import { lights } from '../../backend/assistant/pictures/Light'
import { art } from './art'
import { places, wanderer } from './places'
import { portrait } from './portrait'

const media = new URL('../../backend/games/media/', import.meta.url).pathname
const films = { 'the-light': 'the-light.mp4', 'night-tram': 'last-tram.mp4' }
/** They only move behind the story, again and again. */
const scenes = ['dark-lamp', 'the-halcyon']
const [seconds, rate] = [7, 24]
/** The end of a scene fades into its beginning, for one second. */
const round =
  'split[a][b];[a]trim=1,setpts=PTS-STARTPTS[body];[b]trim=end=1,setpts=PTS-STARTPTS[head];[body][head]xfade=duration=1:offset=6'

function frame(name: string, scale: number, time = 0) {
  const { place, light, look, hasWanderer } = art[name]!
  const canvas = new Canvas(lights[light]!, chanceOf(name), time)
  const parts = [
    places[place](canvas),
    look ? portrait(canvas, look) : '',
    hasWanderer ? wanderer(canvas, 600, 752, 120) : '',
  ]
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${parts.join('')}</svg>`
  return new Resvg(svg, { fitTo: { mode: 'width', value: width * scale } }).render()
}

async function encode(frames: Iterable<ReturnType<typeof frame>>, scale: number, options: string[]) {
  const size = `${width * scale}x${height * scale}`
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
for (const name of chosen.length ? chosen : Object.keys(art)) {
  const isScene = scenes.includes(name)
  // Phones show the middle.
  const crop = ['-vf', 'crop=ih*0.75:ih', '-frames:v', '1', '-c:v', 'libwebp', '-quality', '80']
  if (!isScene) await encode([frame(name, 1.25)], 1.25, [...crop, `${media}${name}.webp`])
  const film = isScene ? `${name}.mp4` : films[name as keyof typeof films]
  if (film) {
    const frames = function* () {
      for (let i = 0; i < (seconds + Number(isScene)) * rate; i++) yield frame(name, 1.2, i / rate)
    }
    // VP9: not every Chromium can decode H.264.
    const video = [
      '-vf',
      isScene ? `crop=540:960,${round}` : 'crop=540:960',
      '-c:v',
      'libvpx-vp9',
      '-crf',
      '36',
      '-b:v',
      '0',
      '-pix_fmt',
      'yuv420p',
    ]
    await encode(frames(), 1.2, [...video, '-movflags', '+faststart', media + film])
  }
  console.log(name)
}
