import { spawn } from 'node:child_process'
import { once } from 'node:events'
import sharp from 'sharp'

interface VideoSource {
  path: string
  seconds: number
  width: number
  height: number
  /** A frame as SVG. */
  drawFrame(time: number): string
}

const frameRate = 24

/**
 * Renders a video from SVG frames. Needs ffmpeg. The videos are kept in the repository, so only developers who change
 * them have to install it.
 */
export async function encodeVideo({ path, seconds, width, height, drawFrame }: VideoSource): Promise<void> {
  const input = [
    '-f',
    'rawvideo',
    '-pix_fmt',
    'rgba',
    '-s',
    `${width}x${height}`,
    '-r',
    `${frameRate}`,
    '-i',
    '-',
  ]
  // VP9, because not every Chromium can decode H.264.
  const output = ['-c:v', 'libvpx-vp9', '-crf', '38', '-b:v', '0', '-pix_fmt', 'yuv420p', '-row-mt', '1']
  const ffmpeg = spawn(
    'ffmpeg',
    ['-y', '-v', 'error', ...input, ...output, '-movflags', '+faststart', path],
    {
      stdio: ['pipe', 'inherit', 'inherit'],
    },
  )
  const encoded = once(ffmpeg, 'exit')
  for (let frame = 0; frame < seconds * frameRate; frame++) {
    const image = sharp(Buffer.from(drawFrame(frame / frameRate))).resize(width, height)
    if (!ffmpeg.stdin.write(await image.raw().toBuffer())) await once(ffmpeg.stdin, 'drain')
  }
  ffmpeg.stdin.end()
  await encoded
}
