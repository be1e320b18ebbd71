import { fileCache } from '../files/FileCache'
import { runInPhotoWorker } from './runInPhotoWorker'

const thumbnailUrls = new Map<string, Promise<string>>()

/** Returns the URL of a small square cut from the center of the image. Rejects if the file isn't an image. */
export function thumbnailUrl(path: string): Promise<string> {
  let url = thumbnailUrls.get(path)
  if (!url) {
    url = createThumbnail(path)
    url.catch(() => thumbnailUrls.delete(path))
    thumbnailUrls.set(path, url)
  }
  return url
}

async function createThumbnail(path: string): Promise<string> {
  const thumbnail = await runInPhotoWorker('thumbnail', await fileCache.file(path))
  if (!thumbnail) throw new Error(`${path} is not an image`)
  return URL.createObjectURL(thumbnail)
}
