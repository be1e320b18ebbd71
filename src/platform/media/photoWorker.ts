import { exifOrientation } from './exifOrientation'

/** In pixels: a quarter of the screen, and sharp there. */
const thumbnailSize = 300
const smallWidth = 1000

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
    return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 })
  },

  /** Smaller, for a picture that is never shown large. */
  async small(photo: Blob): Promise<Blob> {
    const picture = await createImageBitmap(photo)
    const canvas = new OffscreenCanvas(smallWidth, Math.round((smallWidth * picture.height) / picture.width))
    canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.5 })
  },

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

export type PhotoJob = keyof typeof jobs

self.addEventListener('message', async ({ data }: MessageEvent<{ job: PhotoJob; photo: Blob }>) => {
  self.postMessage(await jobs[data.job](data.photo).catch(() => undefined))
})
