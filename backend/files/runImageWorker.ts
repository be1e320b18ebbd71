import { Worker } from 'node:worker_threads'

/** Limits memory use, because decoding a large photo takes 1 to 2 GB. */
const maxWorkers = 2
let runningWorkers = 0
const queue: (() => void)[] = []

/**
 * Processes an image in its own worker, because a damaged one can crash the decoder. Returns undefined if the image
 * can't be read.
 */
export async function runImageWorker<Result>(
  scriptUrl: URL,
  workerData: unknown,
): Promise<Result | undefined> {
  if (runningWorkers === maxWorkers) await new Promise<void>((resolve) => queue.push(resolve))
  else runningWorkers++
  const release = () => {
    // The next task takes over this one's place, so the count stays the same.
    const startNext = queue.shift()
    if (startNext) startNext()
    else runningWorkers--
  }
  return new Promise((resolve) => {
    try {
      const worker = new Worker(scriptUrl, { workerData })
      worker.once('message', resolve)
      worker.once('error', () => resolve(undefined))
      worker.once('exit', () => {
        resolve(undefined)
        release()
      })
    } catch {
      // The system can't start another thread right now.
      resolve(undefined)
      release()
    }
  })
}
