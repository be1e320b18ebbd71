import { Worker } from 'node:worker_threads'

const readable = ['image/jpeg', 'image/png', 'image/webp', 'image/gif', 'image/avif']

/**
 * A JPEG of about 480 pixels a side; undefined when the file is no picture or a damaged one. Each has a thread of
 * its own: a damaged picture can bring down the library that reads it, and a large one takes a while.
 */
export function makeThumbnail(path: string, type: string): Promise<Uint8Array | undefined> {
  if (!readable.includes(type)) return Promise.resolve(undefined)
  return new Promise((resolve) => {
    const worker = new Worker(new URL('./thumbnailThread.mjs', import.meta.url), { workerData: path })
    worker.once('message', resolve)
    worker.once('error', () => resolve(undefined))
    worker.once('exit', () => resolve(undefined))
  })
}
