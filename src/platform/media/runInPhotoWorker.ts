import { limitConcurrency } from './limitConcurrency'
import type { PhotoJob } from './photoWorker'

/** Timeouts for starting the worker and for processing a photo, in ms. Even the slowest phones are faster. */
const workerTimeouts = { start: 20_000, photo: 300_000 }

/** A decoded photo takes 50 MB of memory or more. */
const runOneAtATime = limitConcurrency(1)
let worker: Worker | undefined

/**
 * Scales or converts a photo in a worker, to keep the main thread free for scrolling. Resolves to undefined if the
 * browser can't decode the photo.
 */
export function runInPhotoWorker(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return runOneAtATime(() =>
    // Browsers sometimes fail to start a worker, so try once more with a new one.
    sendJob(job, photo).catch(() => sendJob(job, photo).catch(() => undefined)),
  )
}

/** Rejects if the worker fails or times out. The next job gets a new worker. */
function sendJob(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return new Promise((resolve, reject) => {
    worker ??= new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
    const discardWorker = () => {
      clearTimeout(timer)
      worker?.terminate()
      worker = undefined
      reject(new Error(`The photo worker has failed: ${job}`))
    }
    let timer = setTimeout(discardWorker, workerTimeouts.start)
    worker.onmessage = ({ data }: MessageEvent<Blob | 'begun' | undefined>) => {
      clearTimeout(timer)
      if (data === 'begun') timer = setTimeout(discardWorker, workerTimeouts.photo)
      else resolve(data)
    }
    worker.onerror = discardWorker
    worker.postMessage({ job, photo })
  })
}
