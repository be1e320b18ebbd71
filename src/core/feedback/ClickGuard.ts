let lastRun = Number.NEGATIVE_INFINITY

/** One guard for the whole app: of the taps it guards, one every 800 ms gets through. */
export const ClickGuard = {
  run(action: () => void): void {
    if (performance.now() - lastRun < 800) return
    action()
    lastRun = performance.now()
  },
}
