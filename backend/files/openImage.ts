import sharp, { type Sharp } from 'sharp'
import { limitConcurrency } from '../../src/platform/media/limitConcurrency'

// The cache would keep gigabytes of decoded images.
sharp.cache(false)

/** For drawings, because sharp shares Node's four threads with writing files. */
export const limitRendering = limitConcurrency(2)

/** For tasks that decode uploaded images, because a large one can take 1 GB of memory. */
export const runOneAtATime = limitConcurrency(1)

/** The first bytes of PNG, GIF, WebP and AVIF files. */
const otherSignatures = /^(\x89PNG|GIF8|RIFF....WEBP|....ftypavif)/s

/**
 * Opens an uploaded image upright and on a white background, to be saved as a JPEG. Throws for SVGs, because a small one
 * can keep sharp busy for hours.
 */
export function openImage(file: Buffer): Sharp {
  const signature = file.toString('latin1', 0, 12)
  const isJpeg = signature.startsWith('\xff\xd8')
  if (!isJpeg && !otherSignatures.test(signature)) throw new Error('Not an image in a web format')
  // A file of a few kilobytes can contain any number of pixels. Phones take photos with 200 megapixels.
  const limitInputPixels = isJpeg ? 250_000_000 : 64_000_000
  return sharp(file, { limitInputPixels, failOn: 'error' }).autoOrient().flatten({ background: 'white' })
}
