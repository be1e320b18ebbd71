const defaultThrottleMs = 1200
const lastStartTimes = new Map<string, number>()
const runningKeys = new Set<string>()

const isTooSoon = (key: string, duration: number) =>
  performance.now() - (lastStartTimes.get(key) ?? Number.NEGATIVE_INFINITY) < duration

/** Drops repeated actions that go by the same key. */
export const ThrottleUtils = {
  /** False when the same key was let through less than `duration` ms ago: the action did not run. */
  throttle(action: () => void, key: string, duration = defaultThrottleMs): boolean {
    if (isTooSoon(key, duration)) return false
    lastStartTimes.set(key, performance.now())
    action()
    return true
  },

  /** One at a time, too; a failure reaches the caller. */
  async throttleAsync(action: () => Promise<unknown>, key: string): Promise<boolean> {
    if (runningKeys.has(key) || isTooSoon(key, defaultThrottleMs)) return false
    runningKeys.add(key)
    lastStartTimes.set(key, performance.now())
    try {
      await action()
      return true
    } finally {
      runningKeys.delete(key)
    }
  },

  reset(key: string): void {
    lastStartTimes.delete(key)
    runningKeys.delete(key)
  },
}
