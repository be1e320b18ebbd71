import { limitConcurrency } from './limitConcurrency'
import type { PhotoJob } from './photoWorker'

/** No phone takes so long to start a worker, in milliseconds, nor so long then for the largest photo. */
const workerTimeouts = { start: 20_000, photo: 300_000 }

/** A photo in full takes fifty megabytes of memory and more. */
const runOneAtATime = limitConcurrency(1)
let worker: Worker | undefined

/** Apart from the page, which can be scrolled meanwhile. Undefined when it is no picture that this phone can show. */
export function runInPhotoWorker(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return runOneAtATime(() =>
    // Once in a while a browser never starts a worker, and all photos after this one would wait for it, too.
    sendJob(job, photo).catch(() => sendJob(job, photo).catch(() => undefined)),
  )
}

/** Rejects when the worker fails or says nothing; the next one who asks gets another. */
function sendJob(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return new Promise((resolve, reject) => {
    worker ??= new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
    const replace = () => {
      clearTimeout(timer)
      worker?.terminate()
      worker = undefined
      reject(new Error(`The worker for photos has failed: ${job}`))
    }
    let timer = setTimeout(replace, workerTimeouts.start)
    worker.onmessage = ({ data }: MessageEvent<Blob | 'begun' | undefined>) => {
      clearTimeout(timer)
      if (data === 'begun') timer = setTimeout(replace, workerTimeouts.photo)
      else resolve(data)
    }
    worker.onerror = replace
    worker.postMessage({ job, photo })
  })
}
