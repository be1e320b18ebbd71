let lastRun = Number.NEGATIVE_INFINITY

/** Throttle for taps, shared by the whole app: lets one through every 800 ms. */
export const ClickGuard = {
  run(action: () => void): void {
    if (performance.now() - lastRun < 800) return
    action()
    lastRun = performance.now()
  },
}
