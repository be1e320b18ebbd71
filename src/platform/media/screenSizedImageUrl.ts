import { fileCache } from '../files/FileCache'
import { runInPhotoWorker } from './runInPhotoWorker'

/** In pixels. Smaller pictures are quickly shown as they are. */
const largeImagePixels = 5_000_000
/** By the address that shows the whole picture: when the cache has let go of that one, its copy is no good either. */
const copyUrls = new Map<string, Promise<string>>()

/**
 * An address that shows a picture as sharp as a phone can show it whole. The photo of a camera takes ten times the
 * memory, and halts the screen when it comes into sight.
 */
export async function screenSizedImageUrl(source: string): Promise<string> {
  const shown = await fileCache.url(source)
  // Some hosts let their pictures be shown but not read.
  if (!shown.startsWith('blob:')) return shown
  let url = copyUrls.get(shown)
  if (!url) {
    url = createCopy(source, shown)
    url.catch(() => copyUrls.delete(shown))
    copyUrls.set(shown, url)
  }
  return url
}

async function createCopy(source: string, shown: string): Promise<string> {
  const image = new Image()
  image.src = shown
  // Reads its size, but draws nothing yet.
  await new Promise((resolve, reject) => Object.assign(image, { onload: resolve, onerror: reject }))
  if (image.naturalWidth * image.naturalHeight < largeImagePixels) return shown
  const copy = await runInPhotoWorker('screenSize', await fileCache.file(source))
  return copy ? URL.createObjectURL(copy) : shown
}
