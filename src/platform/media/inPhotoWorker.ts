import type { PhotoJob } from './photoWorker'
import { takingTurns } from './takingTurns'

/** A photo in full takes fifty megabytes of memory and more. */
const inTurn = takingTurns(1)
let worker: Worker | undefined

/** Apart from the page, which can be scrolled meanwhile. Undefined when it is no picture that this phone can show. */
export function inPhotoWorker(job: PhotoJob, photo: Blob): Promise<Blob | undefined> {
  return inTurn(
    () =>
      new Promise((resolve) => {
        worker ??= new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
        worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => resolve(data)
        worker.onerror = () => {
          worker = undefined
          resolve(undefined)
        }
        worker.postMessage({ job, photo })
      }),
  )
}
