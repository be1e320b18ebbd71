/*
 * Runs once per worker: it reads the photo in `workerData`, shrinks it, recolors it pixel by pixel
 * and posts one JPEG with its size.
 */
import { parentPort, workerData } from 'node:worker_threads'
import { PhotonImage, resize, SamplingFilter } from '@silvia-odwyer/photon-node'
import { readImage } from '../../files/readImage.mjs'

const longestSide = 1600

const original = await readImage(Buffer.from(workerData))
/**
 * Capped at 1, so small photos aren't enlarged; 4000 × 3000 gives 0.4 and thus 1600 × 1200.
 */
const scale = Math.min(1, longestSide / Math.max(original.get_width(), original.get_height()))
const [width, height] = [original.get_width(), original.get_height()].map((side) =>
  Math.max(1, Math.round(side * scale)),
)
const photo = scale < 1 ? resize(original, width, height, SamplingFilter.Triangle) : original
/**
 * Four bytes per pixel. The clamped array rounds and limits results to 0–255, so the sums below
 * may overshoot.
 */
const pixels = new Uint8ClampedArray(photo.get_raw_pixels())

/** Warm light from the upper right, slightly blue shadows, and darker edges. */
for (let y = 0, index = 0; y < height; y++) {
  for (let x = 0; x < width; x++, index += 4) {
    const [relativeX, relativeY] = [x / width, y / height]
    const sunlight = Math.max(0, 1 - Math.hypot(relativeX - 0.82, (relativeY - 0.12) * 0.8) / 0.95) ** 2
    const vignette = 1 - 0.42 * Math.max(0, Math.hypot(relativeX - 0.5, relativeY - 0.5) - 0.36)
    // Must be taken before the channels are overwritten. Brighter pixels get more contrast and
    // lose more blue, which leaves the shadows bluer.
    const brightness = (pixels[index] * 0.3 + pixels[index + 1] * 0.59 + pixels[index + 2] * 0.11) / 255
    const contrast = 0.94 + 0.16 * brightness
    pixels[index] =
      (pixels[index] * 1.07 * contrast + 10 + sunlight * (255 - pixels[index]) * 0.62) * vignette
    pixels[index + 1] =
      (pixels[index + 1] * 1.0 * contrast + 3 + sunlight * (205 - pixels[index + 1]) * 0.48) * vignette
    pixels[index + 2] =
      (pixels[index + 2] * (0.98 - 0.2 * brightness) * contrast +
        8 +
        sunlight * (120 - pixels[index + 2]) * 0.42) *
      vignette
  }
}
const jpeg = new PhotonImage(new Uint8Array(pixels.buffer), width, height).get_bytes_jpeg(90)
parentPort.postMessage({ jpeg, width, height })
