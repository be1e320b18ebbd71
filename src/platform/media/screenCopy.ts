import { fileCache } from '../files/FileCache'
import { inPhotoWorker } from './inPhotoWorker'

/** In pixels. Smaller pictures are quickly shown as they are. */
const large = 5_000_000
/** By the address that shows the whole picture: when the cache has let go of that one, its copy is no good either. */
const made = new Map<string, Promise<string>>()

/**
 * An address that shows a picture as sharp as a phone can show it whole. The photo of a camera takes ten times the
 * memory, and halts the screen when it comes into sight.
 */
export async function screenCopy(source: string): Promise<string> {
  const shown = await fileCache.url(source)
  // Some hosts let their pictures be shown but not read.
  if (!shown.startsWith('blob:')) return shown
  let url = made.get(shown)
  if (!url) {
    url = draw(source, shown)
    url.catch(() => made.delete(shown))
    made.set(shown, url)
  }
  return url
}

async function draw(source: string, shown: string): Promise<string> {
  const image = new Image()
  image.src = shown
  // Reads its size, but draws nothing yet.
  await new Promise((resolve, reject) => Object.assign(image, { onload: resolve, onerror: reject }))
  if (image.naturalWidth * image.naturalHeight < large) return shown
  const copy = await inPhotoWorker('screenSize', await fileCache.file(source))
  return copy ? URL.createObjectURL(copy) : shown
}
