import { runImageWorker } from './runImageWorker'

const readableTypes = ['image/jpeg', 'image/png', 'image/webp', 'image/gif', 'image/avif']

/** A JPEG of about 480 pixels per side. Undefined for small animations, damaged images and other files. */
export async function makeThumbnail(path: string, type: string): Promise<Uint8Array | undefined> {
  if (!readableTypes.includes(type)) return undefined
  return runImageWorker(new URL('./thumbnailWorker.mjs', import.meta.url), path)
}
