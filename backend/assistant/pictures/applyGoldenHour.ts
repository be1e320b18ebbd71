/*
 * Turns the bytes of a photo into a JPEG in two passes of sharp: the first shrinks it and warms
 * its channels, the second lays a glow over the raw pixels. Any error on the way ends as
 * undefined.
 */
import sharp from 'sharp'
import { openImage, runOneAtATime } from '../../files/openImage'

export interface FilteredPhoto {
  jpeg: Buffer
  width: number
  height: number
}

const longestSide = 1600

/** Gives a photo warm colors and sunlight from the upper right. Returns undefined if it can't be read. */
export function applyGoldenHour(photo: Buffer): Promise<FilteredPhoto | undefined> {
  return runOneAtATime(async () => {
    // A gray of 128 becomes about 149 red, 132 green and 117 blue.
    const { data, info } = await openImage(photo)
      // Black-and-white photos have only one channel.
      .pipelineColourspace('srgb')
      .resize({ width: longestSide, height: longestSide, fit: 'inside', withoutEnlargement: true })
      .linear([1.09, 1.04, 0.84], [9, -1, 9])
      .raw()
      .toBuffer({ resolveWithObject: true })
    const { width, height } = info
    const sunlight = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
      <radialGradient id="sun" cx=".82" cy=".12" r="1"><stop stop-color="#a0641e"/><stop offset=".5" stop-color="#a0641e" stop-opacity=".25"/><stop offset="1" stop-color="#a0641e" stop-opacity="0"/></radialGradient>
      <rect width="100%" height="100%" fill="url(#sun)"/></svg>`
    // Raw pixels carry no header, so `info` has to tell sharp their size and channels.
    const jpeg = await sharp(data, { raw: info })
      .composite([{ input: Buffer.from(sunlight), blend: 'screen' }])
      .jpeg({ quality: 90 })
      .toBuffer()
    return { jpeg, width, height }
  }).catch(() => undefined)
}
