import { Worker } from 'node:worker_threads'

/** A large photo takes a gigabyte or two: with any number of them at a time the back end would end. */
const maxWorkers = 2
let runningWorkers = 0
const queue: (() => void)[] = []

/**
 * What is made of a photo; undefined when it can't be read. Each has a thread of its own: a damaged one can bring down
 * the library that reads it, and a large one takes a while.
 */
export async function runImageWorker<Made>(thread: URL, workerData: unknown): Promise<Made | undefined> {
  if (runningWorkers === maxWorkers) await new Promise<void>((resolve) => queue.push(resolve))
  else runningWorkers++
  const leave = () => {
    const next = queue.shift()
    if (next) next()
    else runningWorkers--
  }
  return new Promise((resolve) => {
    try {
      const worker = new Worker(thread, { workerData })
      worker.once('message', resolve)
      worker.once('error', () => resolve(undefined))
      worker.once('exit', () => {
        resolve(undefined)
        leave()
      })
    } catch {
      // The machine has no room for another one now.
      resolve(undefined)
      leave()
    }
  })
}
