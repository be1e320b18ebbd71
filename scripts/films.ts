// Films the stand-in's scenes anew: npx tsx scripts/films.ts, when they have changed. It needs ffmpeg, which nothing
// else does, so the films are kept in the repository.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { paint } from '../backend/assistant/pictures/paint'
import { type SceneName, scenes } from '../backend/assistant/pictures/scenes'

const [seconds, rate, width] = [6, 24, 960]
const chosen = process.argv.slice(2) as SceneName[]

await initWasm(readFileSync(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))
for (const scene of chosen.length ? chosen : (Object.keys(scenes) as SceneName[])) {
  const path = new URL(`../backend/assistant/media/films/${scene}.mp4`, import.meta.url).pathname
  const input = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', `${width}x540`, '-r', `${rate}`, '-i', '-']
  // VP9: not every Chromium can decode H.264.
  const output = ['-c:v', 'libvpx-vp9', '-crf', '38', '-b:v', '0', '-pix_fmt', 'yuv420p', '-row-mt', '1']
  const ffmpeg = spawn(
    'ffmpeg',
    ['-y', '-v', 'error', ...input, ...output, '-movflags', '+faststart', path],
    {
      stdio: ['pipe', 'inherit', 'inherit'],
    },
  )
  for (let frame = 0; frame < seconds * rate; frame++) {
    const svg = paint(scene, 'film', { ratio: 16 / 9, time: frame / rate })
    const drawn = new Resvg(svg, { fitTo: { mode: 'width', value: width } }).render()
    if (!ffmpeg.stdin.write(drawn.pixels)) await once(ffmpeg.stdin, 'drain')
    drawn.free()
  }
  ffmpeg.stdin.end()
  await once(ffmpeg, 'exit')
  console.log(scene)
}
