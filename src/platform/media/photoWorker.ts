import { isHeif, readHeif } from './heif'
import { jpegHead } from './jpegHead'

/** In pixels: a quarter of the screen, and sharp there. */
const thumbnailSize = 300
const smallWidth = 1000
/** The largest there is. */
const screen = { width: 1440, height: 3120 }
/** A photo of more pixels goes out smaller: it would take each friend minutes to fetch and a gigabyte to see. */
const mostSent = 40_000_000
/** As many as every phone can draw, whatever the shape. */
const mostDrawn = 4096 * 4096
/** What every browser shows. A file whose name has no ending has no type either, and is mostly one of these. */
const common = ['', 'image/jpeg', 'image/png', 'image/apng', 'image/gif', 'image/webp', 'image/avif']

const jobs = {
  async thumbnail(photo: Blob): Promise<Blob> {
    const picture = await open(photo)
    const canvas = new OffscreenCanvas(thumbnailSize, thumbnailSize)
    const side = Math.min(picture.width, picture.height)
    const [left, top] = [(picture.width - side) / 2, (picture.height - side) / 2]
    const paint = canvas.getContext('2d')!
    paint.imageSmoothingQuality = 'medium'
    paint.drawImage(picture, left, top, side, side, 0, 0, thumbnailSize, thumbnailSize)
    picture.close()
    return write(canvas, { type: 'image/jpeg', quality: 0.8 })
  },

  /** Smaller, for a picture that is never shown large. */
  async small(photo: Blob): Promise<Blob> {
    const picture = await open(photo)
    return draw(picture, smallWidth / picture.width, { type: 'image/jpeg', quality: 0.5 })
  },

  /** As large as it can be seen whole on a phone. */
  async screenSize(photo: Blob): Promise<Blob> {
    const picture = await open(photo)
    const scale = Math.min(1, screen.width / picture.width, screen.height / picture.height)
    // Of these two only the second can be seen through.
    const type = photo.type === 'image/jpeg' ? photo.type : 'image/webp'
    return draw(picture, scale, { type, quality: 0.9 })
  },

  async upright(photo: Blob): Promise<Blob> {
    const { width, height, orientation } = await jpegHead(photo)
    const picture = await open(photo)
    const isHuge = Math.max(width * height, picture.width * picture.height) > mostSent
    const isCommon = common.includes(photo.type) && !(await isHeif(photo))
    if (!isHuge && isCommon && orientation === 1) {
      picture.close()
      return photo
    }
    const form = { type: 'image/jpeg', quality: 0.95 }
    const smaller = (picture: ImageBitmap) => draw(picture, scaleTo(mostDrawn, picture), form)
    if (isHuge) return smaller(picture)
    // Some phones can't draw it whole.
    return draw(picture, 1, form).catch(async () => smaller(await open(photo)))
  },
}

/** Where the browser can, it leaves pixels of a huge photo out while it reads it: all of them take up to a gigabyte. */
async function open(photo: Blob): Promise<ImageBitmap> {
  const { width, height } = await jpegHead(photo)
  if (width * height > mostSent) {
    const scale = scaleTo(mostDrawn, { width, height })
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
    if (await isHeif(photo)) return readHeif(photo)
    throw error
  })
}

function scaleTo(most: number, { width, height }: { width: number; height: number }): number {
  // Each side may be rounded up.
  return Math.min(1, Math.sqrt((most - width - height) / (width * height)))
}

function draw(picture: ImageBitmap, scale: number, form: ImageEncodeOptions): Promise<Blob> {
  const canvas = new OffscreenCanvas(Math.round(picture.width * scale), Math.round(picture.height * scale))
  const paint = canvas.getContext('2d')!
  paint.imageSmoothingQuality = 'medium'
  paint.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return write(canvas, form)
}

function write(canvas: OffscreenCanvas, form: ImageEncodeOptions): Promise<Blob> {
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
