import { decodeHeif, isHeif } from './heif'
import { readJpegHeader } from './readJpegHeader'

/** In pixels: a quarter of the screen, and sharp there. */
const thumbnailSize = 300
const smallWidth = 1000
/** The largest there is. */
const maxScreenSize = { width: 1440, height: 3120 }
/** A photo of more pixels goes out smaller: it would take each friend minutes to fetch and a gigabyte to see. */
const maxSentPixels = 40_000_000
/** As many as every phone can draw, whatever the shape. */
const maxCanvasPixels = 4096 * 4096
/** What every browser shows. A file whose name has no ending has no type either, and is mostly one of these. */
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
    const picture = await decodePhoto(photo)
    const canvas = new OffscreenCanvas(thumbnailSize, thumbnailSize)
    const side = Math.min(picture.width, picture.height)
    const [left, top] = [(picture.width - side) / 2, (picture.height - side) / 2]
    const paint = canvas.getContext('2d')!
    paint.imageSmoothingQuality = 'medium'
    paint.drawImage(picture, left, top, side, side, 0, 0, thumbnailSize, thumbnailSize)
    picture.close()
    return encodeCanvas(canvas, { type: 'image/jpeg', quality: 0.8 })
  },

  /** Smaller, for a picture that is never shown large. */
  async small(photo: Blob): Promise<Blob> {
    const picture = await decodePhoto(photo)
    return drawScaled(picture, smallWidth / picture.width, { type: 'image/jpeg', quality: 0.5 })
  },

  /** As large as it can be seen whole on a phone. */
  async screenSize(photo: Blob): Promise<Blob> {
    const picture = await decodePhoto(photo)
    const scale = Math.min(1, maxScreenSize.width / picture.width, maxScreenSize.height / picture.height)
    // Of these two only the second can be seen through.
    const type = photo.type === 'image/jpeg' ? photo.type : 'image/webp'
    return drawScaled(picture, scale, { type, quality: 0.9 })
  },

  async upright(photo: Blob): Promise<Blob> {
    const { width, height, orientation } = await readJpegHeader(photo)
    const picture = await decodePhoto(photo)
    const isHuge = Math.max(width * height, picture.width * picture.height) > maxSentPixels
    const isCommon = commonImageTypes.includes(photo.type) && !(await isHeif(photo))
    if (!isHuge && isCommon && orientation === 1) {
      picture.close()
      return photo
    }
    const form = { type: 'image/jpeg', quality: 0.95 }
    const smaller = (picture: ImageBitmap) =>
      drawScaled(picture, scaleToPixels(maxCanvasPixels, picture), form)
    if (isHuge) return smaller(picture)
    // Some phones can't draw it whole.
    return drawScaled(picture, 1, form).catch(async () => smaller(await decodePhoto(photo)))
  },
}

/** Where the browser can, it leaves pixels of a huge photo out while it reads it: all of them take up to a gigabyte. */
async function decodePhoto(photo: Blob): Promise<ImageBitmap> {
  const { width, height } = await readJpegHeader(photo)
  if (width * height > maxSentPixels) {
    const scale = scaleToPixels(maxCanvasPixels, { width, height })
    const desired = { desiredWidth: Math.floor(width * scale), desiredHeight: Math.floor(height * scale) }
    try {
      const decoder = new ImageDecoder({ data: photo.stream(), type: 'image/jpeg', ...desired })
      const { image } = await decoder.decode()
      decoder.close()
      const picture = await createImageBitmap(image)
      image.close()
      return picture
    } catch {
      // This browser reads it whole.
    }
  }
  return createImageBitmap(photo).catch(async (error) => {
    if (await isHeif(photo)) return decodeHeif(photo)
    throw error
  })
}

function scaleToPixels(most: number, { width, height }: { width: number; height: number }): number {
  // Each side may be rounded up.
  return Math.min(1, Math.sqrt((most - width - height) / (width * height)))
}

function drawScaled(picture: ImageBitmap, scale: number, form: ImageEncodeOptions): Promise<Blob> {
  const canvas = new OffscreenCanvas(Math.round(picture.width * scale), Math.round(picture.height * scale))
  const paint = canvas.getContext('2d')!
  paint.imageSmoothingQuality = 'medium'
  paint.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return encodeCanvas(canvas, form)
}

function encodeCanvas(canvas: OffscreenCanvas, form: ImageEncodeOptions): Promise<Blob> {
  if (form.type === 'image/jpeg') {
    // It can't be seen through: what should be would turn black.
    const paint = canvas.getContext('2d')!
    paint.globalCompositeOperation = 'destination-over'
    paint.fillStyle = '#fff'
    paint.fillRect(0, 0, canvas.width, canvas.height)
  }
  return canvas.convertToBlob(form)
}

export type PhotoJob = keyof typeof jobs

self.addEventListener('message', async ({ data }: MessageEvent<{ job: PhotoJob; photo: Blob }>) => {
  self.postMessage('begun')
  self.postMessage(await jobs[data.job](data.photo).catch(() => undefined))
})
