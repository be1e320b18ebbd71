const defaultThrottleMs = 1200
const lastStartTimes = new Map<string, number>()
const runningKeys = new Set<string>()

const isTooSoon = (key: string, duration: number) =>
  performance.now() - (lastStartTimes.get(key) ?? Number.NEGATIVE_INFINITY) < duration

/** Drops repeated actions with the same key. */
export const ThrottleUtils = {
  /** Runs the action, unless the key was used less than `duration` ms ago. Returns whether the action ran. */
  throttle(action: () => void, key: string, duration = defaultThrottleMs): boolean {
    if (isTooSoon(key, duration)) return false
    lastStartTimes.set(key, performance.now())
    action()
    return true
  },

  /** Like `throttle`, but also skips an action while the last one with this key is running. Errors reach the caller. */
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
