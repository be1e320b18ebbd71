import { runImageWorker } from './runImageWorker'

const readableTypes = ['image/jpeg', 'image/png', 'image/webp', 'image/gif', 'image/avif']

/** A JPEG of about 480 pixels a side; undefined when the file is no picture or a damaged one. */
export async function makeThumbnail(path: string, type: string): Promise<Uint8Array | undefined> {
  if (!readableTypes.includes(type)) return undefined
  return runImageWorker(new URL('./thumbnailWorker.mjs', import.meta.url), path)
}
