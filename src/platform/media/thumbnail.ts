import { fileCache } from '../files/FileCache'
import { takingTurns } from './takingTurns'

/** One at a time, so that a page full of photos can be scrolled meanwhile. */
const inTurn = takingTurns(1)
const made = new Map<string, Promise<string>>()

/** In pixels: a quarter of the screen, and sharp there. */
const size = 300

/** An address that shows the middle of the picture as a small square. Rejects when it is no picture. */
export function thumbnail(path: string): Promise<string> {
  let url = made.get(path)
  if (!url) {
    url = inTurn(() => draw(path))
    url.catch(() => made.delete(path))
    made.set(path, url)
  }
  return url
}

async function draw(path: string): Promise<string> {
  const picture = await createImageBitmap(await fileCache.file(path))
  const side = Math.min(picture.width, picture.height)
  const [left, top] = [(picture.width - side) / 2, (picture.height - side) / 2]
  const options = { resizeWidth: size, resizeHeight: size, resizeQuality: 'medium' } as const
  const square = await createImageBitmap(picture, left, top, side, side, options)
  picture.close()
  const canvas = new OffscreenCanvas(size, size)
  canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(square)
  return URL.createObjectURL(await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 }))
}
