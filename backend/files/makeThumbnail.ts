import { readFile } from 'node:fs/promises'
import { openImage, runOneAtATime } from './openImage'

const longestSide = 480
/** Keeps the content of long screenshots recognizable. */
const shortestSide = 240

/** Animations up to this size get no thumbnail, so that they play immediately. Thumbnails are still images. */
const maxAnimationBytes = 5_000_000

/** A JPEG of about 480 pixels per side. Undefined for small animations, damaged images and other files. */
export async function makeThumbnail(path: string, type: string): Promise<Buffer | undefined> {
  if (!type.startsWith('image/')) return undefined
  return runOneAtATime(async () => {
    const file = await readFile(path)
    const image = openImage(file)
    const { format, pages = 1, autoOrient } = await image.metadata()
    // sharp doesn't count the frames of animated PNGs.
    const isAnimated =
      pages > 1 || (format === 'png' && file.subarray(0, file.indexOf('IDAT')).includes('acTL'))
    if (isAnimated && file.length <= maxAnimationBytes) return undefined
    const sides = [autoOrient.width, autoOrient.height]
    const scale = Math.min(1, Math.max(longestSide / Math.max(...sides), shortestSide / Math.min(...sides)))
    return image
      .resize(Math.round(autoOrient.width * scale))
      .jpeg({ quality: 80 })
      .toBuffer()
  }).catch(() => undefined)
}
