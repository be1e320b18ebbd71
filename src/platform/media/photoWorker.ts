import { decodeHeif, isHeif } from './heif'
import { readJpegHeader } from './readJpegHeader'
import { removeLocation } from './removeLocation'
import { removeVideo } from './removeVideo'

/** In px. Sharp on a quarter of the screen. */
const thumbnailSize = 300
const smallWidth = 1000
/** Size of the largest phone screen, in px. */
const maxScreenSize = { width: 1440, height: 3120 }
/** Larger photos are scaled down: recipients would need minutes to download and a gigabyte of memory to show them. */
const maxSentPixels = 40_000_000
/** Canvas size that all phones support, whatever the aspect ratio. */
const maxCanvasPixels = 4096 * 4096
/** Formats that all browsers display. Files without an extension have no type, and are mostly one of these. */
const commonImageTypes = [
  '',
  'image/jpeg',
  'image/png',
  'image/apng',
  'image/gif',
  'image/webp',
  'image/avif',
]

const jobs = {
  async thumbnail(photo: Blob): Promise<Blob> {
    const bitmap = await decodePhoto(photo)
    const canvas = new OffscreenCanvas(thumbnailSize, thumbnailSize)
    const side = Math.min(bitmap.width, bitmap.height)
    const [left, top] = [(bitmap.width - side) / 2, (bitmap.height - side) / 2]
    const context = canvas.getContext('2d')!
    context.imageSmoothingQuality = 'medium'
    context.drawImage(bitmap, left, top, side, side, 0, 0, thumbnailSize, thumbnailSize)
    bitmap.close()
    return encodeCanvas(canvas, { type: 'image/jpeg', quality: 0.8 })
  },

  /** For photos that are never shown large. */
  async small(photo: Blob): Promise<Blob> {
    const bitmap = await decodePhoto(photo)
    return drawScaled(bitmap, smallWidth / bitmap.width, { type: 'image/jpeg', quality: 0.5 })
  },

  /** Scaled down to fit the screen of any phone. */
  async screenSize(photo: Blob): Promise<Blob> {
    const bitmap = await decodePhoto(photo)
    const scale = Math.min(1, maxScreenSize.width / bitmap.width, maxScreenSize.height / bitmap.height)
    // WebP keeps the transparency that other formats may have.
    const type = photo.type === 'image/jpeg' ? photo.type : 'image/webp'
    return drawScaled(bitmap, scale, { type, quality: 0.9 })
  },

  /**
   * Returns the photo itself, without its location and video, if all browsers can show it as it is. Otherwise an upright
   * JPEG.
   */
  async upright(photo: Blob): Promise<Blob> {
    const { width, height, orientation } = await readJpegHeader(photo)
    const bitmap = await decodePhoto(photo)
    const isHuge = Math.max(width * height, bitmap.width * bitmap.height) > maxSentPixels
    const isCommon = commonImageTypes.includes(photo.type) && !(await isHeif(photo))
    if (!isHuge && isCommon && orientation === 1) {
      bitmap.close()
      return removeLocation(await removeVideo(photo))
    }
    const options = { type: 'image/jpeg', quality: 0.95 }
    const shrink = (bitmap: ImageBitmap) =>
      drawScaled(bitmap, scaleForMaxPixels(maxCanvasPixels, bitmap), options)
    if (isHuge) return shrink(bitmap)
    // Some phones can't draw a photo at full size.
    return drawScaled(bitmap, 1, options).catch(async () => shrink(await decodePhoto(photo)))
  },
}

/** Decodes huge photos at a reduced size if the browser can, because all pixels take up to a gigabyte of memory. */
async function decodePhoto(photo: Blob): Promise<ImageBitmap> {
  const { width, height } = await readJpegHeader(photo)
  if (width * height > maxSentPixels) {
    const scale = scaleForMaxPixels(maxCanvasPixels, { width, height })
    const desired = { desiredWidth: Math.floor(width * scale), desiredHeight: Math.floor(height * scale) }
    try {
      const decoder = new ImageDecoder({ data: photo.stream(), type: 'image/jpeg', ...desired })
      const { image } = await decoder.decode()
      decoder.close()
      const bitmap = await createImageBitmap(image)
      image.close()
      return bitmap
    } catch {
      // This browser can only decode photos at full size.
    }
  }
  return createImageBitmap(photo).catch(async (error) => {
    if (await isHeif(photo)) return decodeHeif(photo)
    throw error
  })
}

/** Factor that scales an image down to `maxPixels`. 1 if the image is small enough. */
function scaleForMaxPixels(maxPixels: number, { width, height }: { width: number; height: number }): number {
  // Leave some room, because each side may be rounded up.
  return Math.min(1, Math.sqrt((maxPixels - width - height) / (width * height)))
}

function drawScaled(bitmap: ImageBitmap, scale: number, options: ImageEncodeOptions): Promise<Blob> {
  const canvas = new OffscreenCanvas(Math.round(bitmap.width * scale), Math.round(bitmap.height * scale))
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'medium'
  context.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  return encodeCanvas(canvas, options)
}

function encodeCanvas(canvas: OffscreenCanvas, options: ImageEncodeOptions): Promise<Blob> {
  if (options.type === 'image/jpeg') {
    // JPEG has no transparency: without a white background, transparent pixels would turn black.
    const context = canvas.getContext('2d')!
    context.globalCompositeOperation = 'destination-over'
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
  }
  return canvas.convertToBlob(options)
}

export type PhotoJob = keyof typeof jobs

self.addEventListener('message', async ({ data }: MessageEvent<{ job: PhotoJob; photo: Blob }>) => {
  self.postMessage('begun')
  self.postMessage(await jobs[data.job](data.photo).catch(() => undefined))
})
