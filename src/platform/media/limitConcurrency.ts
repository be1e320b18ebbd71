/** Returns a function that runs up to `maxRunning` tasks at once, and queues the others in order. */
export function limitConcurrency(maxRunning: number) {
  const queue: (() => void)[] = []
  let running = 0
  return async <T>(task: () => Promise<T>): Promise<T> => {
    if (running === maxRunning) await new Promise<void>((resolve) => queue.push(resolve))
    else running++
    try {
      return await task()
    } finally {
      // The next task takes the place of this one, so `running` stays the same.
      const next = queue.shift()
      if (next) next()
      else running--
    }
  }
}
