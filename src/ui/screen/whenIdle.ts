/**
 * Calls back when the browser is idle, but not within 300 ms, while a page may still be sliding in. For work that isn't
 * visible yet. Returns a cancel function.
 */
export function whenIdle(callback: () => void): () => void {
  let idleCallback: number | undefined
  const timer = setTimeout(() => {
    idleCallback = requestIdleCallback(callback, { timeout: 1000 })
  }, 300)
  return () => {
    clearTimeout(timer)
    if (idleCallback !== undefined) cancelIdleCallback(idleCallback)
  }
}
