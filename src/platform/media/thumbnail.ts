import { fileCache } from '../files/FileCache'
import { inPhotoWorker } from './inPhotoWorker'

const made = new Map<string, Promise<string>>()

/** An address that shows the middle of the picture as a small square. Rejects when it is no picture. */
export function thumbnail(path: string): Promise<string> {
  let url = made.get(path)
  if (!url) {
    url = draw(path)
    url.catch(() => made.delete(path))
    made.set(path, url)
  }
  return url
}

async function draw(path: string): Promise<string> {
  const small = await inPhotoWorker('thumbnail', await fileCache.file(path))
  if (!small) throw new Error(`${path} is no picture`)
  return URL.createObjectURL(small)
}
