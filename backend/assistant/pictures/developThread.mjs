import { parentPort, workerData } from 'node:worker_threads'
import { PhotonImage, resize, SamplingFilter } from '@silvia-odwyer/photon-node'
import { readPicture } from '../../files/readImage.mjs'

const longestSide = 1600

const original = await readPicture(Buffer.from(workerData))
const scale = Math.min(1, longestSide / Math.max(original.get_width(), original.get_height()))
const [width, height] = [original.get_width(), original.get_height()].map((side) =>
  Math.max(1, Math.round(side * scale)),
)
const photo = scale < 1 ? resize(original, width, height, SamplingFilter.Triangle) : original
const pixels = new Uint8ClampedArray(photo.get_raw_pixels())

/** Warm light from the upper right, a little blue in the shadows, and edges that leave the middle to shine. */
for (let y = 0, at = 0; y < height; y++) {
  for (let x = 0; x < width; x++, at += 4) {
    const [across, down] = [x / width, y / height]
    const sun = Math.max(0, 1 - Math.hypot(across - 0.82, (down - 0.12) * 0.8) / 0.95) ** 2
    const edge = 1 - 0.42 * Math.max(0, Math.hypot(across - 0.5, down - 0.5) - 0.36)
    const tone = (pixels[at] * 0.3 + pixels[at + 1] * 0.59 + pixels[at + 2] * 0.11) / 255
    const contrast = 0.94 + 0.16 * tone
    pixels[at] = (pixels[at] * 1.07 * contrast + 10 + sun * (255 - pixels[at]) * 0.62) * edge
    pixels[at + 1] = (pixels[at + 1] * 1.0 * contrast + 3 + sun * (205 - pixels[at + 1]) * 0.48) * edge
    pixels[at + 2] =
      (pixels[at + 2] * (0.98 - 0.2 * tone) * contrast + 8 + sun * (120 - pixels[at + 2]) * 0.42) * edge
  }
}
const jpeg = new PhotonImage(new Uint8Array(pixels.buffer), width, height).get_bytes_jpeg(90)
parentPort.postMessage({ jpeg, width, height })
