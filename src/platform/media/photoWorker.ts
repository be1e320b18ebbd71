import { exifOrientation } from './exifOrientation'

/** In pixels: a quarter of the screen, and sharp there. */
const thumbnailSize = 300
const smallWidth = 1000
/** The largest there is. */
const screen = { width: 1440, height: 3120 }

const jobs = {
  async thumbnail(photo: Blob): Promise<Blob> {
    const picture = await createImageBitmap(photo)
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
  small: (photo: Blob): Promise<Blob> =>
    draw(photo, ({ width }) => smallWidth / width, { type: 'image/jpeg', quality: 0.5 }),

  /** As large as it can be seen whole on a phone. */
  screenSize: (photo: Blob): Promise<Blob> =>
    draw(photo, ({ width, height }) => Math.min(1, screen.width / width, screen.height / height), {
      // Of these two only the second can be seen through.
      type: photo.type === 'image/jpeg' ? photo.type : 'image/webp',
      quality: 0.9,
    }),

  async upright(photo: Blob): Promise<Blob> {
    const picture = await createImageBitmap(photo)
    try {
      const { type } = photo
      if (type !== 'image/jpeg' || (await exifOrientation(photo)) === 1) return photo
      const canvas = new OffscreenCanvas(picture.width, picture.height)
      canvas.getContext('2d')!.drawImage(picture, 0, 0)
      return await canvas.convertToBlob({ type, quality: 0.95 })
    } finally {
      picture.close()
    }
  },
}

async function draw(
  photo: Blob,
  scaleOf: (picture: ImageBitmap) => number,
  form: ImageEncodeOptions,
): Promise<Blob> {
  const picture = await createImageBitmap(photo)
  const scale = scaleOf(picture)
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
  self.postMessage(await jobs[data.job](data.photo).catch(() => undefined))
})
