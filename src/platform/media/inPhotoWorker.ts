import type { PhotoJob } from './photoWorker'
import { takingTurns } from './takingTurns'

/** No phone takes so long to start a worker, in milliseconds, nor so long then for the largest photo. */
const patience = { start: 20_000, photo: 300_000 }

/** A photo in full takes fifty megabytes of memory and more. */
const inTurn = takingTurns(1)
let worker: Worker | undefined

/** Apart from the page, which can be scrolled meanwhile. Undefined when it is no picture that this phone can show. */
export function inPhotoWorker(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return inTurn(() =>
    // Once in a while a browser never starts a worker, and all photos after this one would wait for it, too.
    ask(job, photo).catch(() => ask(job, photo).catch(() => undefined)),
  )
}

/** Rejects when the worker fails or says nothing; the next one who asks gets another. */
function ask(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return new Promise((resolve, reject) => {
    worker ??= new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
    const replace = () => {
      clearTimeout(timer)
      worker?.terminate()
      worker = undefined
      reject(new Error(`The worker for photos has failed: ${job}`))
    }
    let timer = setTimeout(replace, patience.start)
    worker.onmessage = ({ data }: MessageEvent<Blob | 'begun' | undefined>) => {
      clearTimeout(timer)
      if (data === 'begun') timer = setTimeout(replace, patience.photo)
      else resolve(data)
    }
    worker.onerror = replace
    worker.postMessage({ job, photo })
  })
}
