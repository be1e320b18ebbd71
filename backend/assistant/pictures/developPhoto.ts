import { Worker } from 'node:worker_threads'

export interface Developed {
  jpeg: Uint8Array
  width: number
  height: number
}

/** A photo in the light of a late afternoon; undefined when it can't be read. A damaged one ends its thread only. */
export function developPhoto(photo: Uint8Array): Promise<Developed | undefined> {
  return new Promise((resolve) => {
    const worker = new Worker(new URL('./developThread.mjs', import.meta.url), { workerData: photo })
    worker.once('message', resolve)
    worker.once('error', () => resolve(undefined))
    worker.once('exit', () => resolve(undefined))
  })
}
