import { fileCache } from '../files/FileCache'
import { runInPhotoWorker } from './runInPhotoWorker'

/** Smaller images are fast to show at full size. */
const largeImagePixels = 5_000_000
/** Keyed by the object URL of the original: once the cache has replaced that one, the copy is outdated, too. */
const copyUrls = new Map<string, Promise<string>>()

/**
 * Returns the URL of a copy that is just large enough for a phone's screen. A camera photo takes ten times the memory
 * and blocks the page when it is scrolled into view.
 */
export async function screenSizedImageUrl(source: string): Promise<string> {
  const originalUrl = await fileCache.url(source)
  // Without a `blob:` URL, the image can only be shown, not read, because its host doesn't allow CORS.
  if (!originalUrl.startsWith('blob:')) return originalUrl
  let url = copyUrls.get(originalUrl)
  if (!url) {
    url = createCopy(source, originalUrl)
    url.catch(() => copyUrls.delete(originalUrl))
    copyUrls.set(originalUrl, url)
  }
  return url
}

async function createCopy(source: string, originalUrl: string): Promise<string> {
  const image = new Image()
  image.src = originalUrl
  // Loads the size, but doesn't decode the pixels yet.
  await new Promise((resolve, reject) => Object.assign(image, { onload: resolve, onerror: reject }))
  if (image.naturalWidth * image.naturalHeight < largeImagePixels) return originalUrl
  const copy = await runInPhotoWorker('screenSize', await fileCache.file(source))
  return copy ? URL.createObjectURL(copy) : originalUrl
}
