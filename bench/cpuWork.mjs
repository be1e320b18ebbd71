import { isMainThread, parentPort } from 'node:worker_threads'

/** Does a fixed amount of work (strings, sorting, a map) and returns how long it took, in ms. */
export function timeCpuWork() {
  const start = performance.now()
  const words = Array.from({ length: 6000 }, (_, index) => `word ${(index * 7919) % 6007}`).sort()
  const indexByWord = new Map(words.map((word, index) => [word, index]))
  if (words.some((word, index) => indexByWord.get(word) !== index)) throw new Error('Wrong result')
  return performance.now() - start
}

// When started as a worker, report the time again and again, with pauses.
if (!isMainThread) setInterval(() => parentPort.postMessage(timeCpuWork()), 200)
