import { isMainThread, parentPort } from 'node:worker_threads'

/** Always the same piece: strings, a long sort, a map. Returns how many milliseconds it took. */
export function pieceOfWork() {
  const start = performance.now()
  const words = Array.from({ length: 6000 }, (_, at) => `word ${(at * 7919) % 6007}`).sort()
  const places = new Map(words.map((word, at) => [word, at]))
  if (words.some((word, at) => places.get(word) !== at)) throw new Error('This machine counts wrongly')
  return performance.now() - start
}

// In a thread of its own it goes on and on, with pauses, and tells each time.
if (!isMainThread) setInterval(() => parentPort.postMessage(pieceOfWork()), 200)
