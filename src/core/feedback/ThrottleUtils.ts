const pause = 1200
const lastStart = new Map<string, number>()
const running = new Set<string>()

const isTooSoon = (key: string, duration: number) =>
  performance.now() - (lastStart.get(key) ?? Number.NEGATIVE_INFINITY) < duration

/** Drops repeated actions that go by the same key. */
export const ThrottleUtils = {
  /** False when the same key was let through less than `duration` ms ago: the action did not run. */
  throttle(action: () => void, key: string, duration = pause): boolean {
    if (isTooSoon(key, duration)) return false
    lastStart.set(key, performance.now())
    action()
    return true
  },

  /** One at a time, too; a failure reaches the caller. */
  async throttleAsync(action: () => Promise<unknown>, key: string): Promise<boolean> {
    if (running.has(key) || isTooSoon(key, pause)) return false
    running.add(key)
    lastStart.set(key, performance.now())
    try {
      await action()
      return true
    } finally {
      running.delete(key)
    }
  },

  reset(key: string): void {
    lastStart.delete(key)
    running.delete(key)
  },
}
