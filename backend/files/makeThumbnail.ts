import { inPhotoThread } from './inPhotoThread'

const readable = ['image/jpeg', 'image/png', 'image/webp', 'image/gif', 'image/avif']

/** A JPEG of about 480 pixels a side; undefined when the file is no picture or a damaged one. */
export async function makeThumbnail(path: string, type: string): Promise<Uint8Array | undefined> {
  if (!readable.includes(type)) return undefined
  return inPhotoThread(new URL('./thumbnailThread.mjs', import.meta.url), path)
}
