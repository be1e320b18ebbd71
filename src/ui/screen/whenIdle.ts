/** In milliseconds. Until then, a page that has just been opened may still be sliding in. */
const minDelay = 300
const idleTimeout = 1000

/** Calls back when the browser is idle, for work that isn't visible yet. Returns a cancel function. */
export function whenIdle(callback: () => void): () => void {
  let idleCallback: number | undefined
  const timer = setTimeout(() => {
    idleCallback = requestIdleCallback(callback, { timeout: idleTimeout })
  }, minDelay)
  return () => {
    clearTimeout(timer)
    if (idleCallback !== undefined) cancelIdleCallback(idleCallback)
  }
}
