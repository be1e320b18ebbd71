import { fileCache } from '../files/FileCache'
import { runInPhotoWorker } from './runInPhotoWorker'

const thumbnailUrls = new Map<string, Promise<string>>()

/** An address that shows the middle of the picture as a small square. Rejects when it is no picture. */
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
  const small = await runInPhotoWorker('thumbnail', await fileCache.file(path))
  if (!small) throw new Error(`${path} is no picture`)
  return URL.createObjectURL(small)
}
