/**
 * Calls back when a page that has just opened stands still and the phone has nothing else to do: what is out of sight
 * can wait until then. Returns the way to stop waiting.
 */
export function whenIdle(callback: () => void): () => void {
  let idle: number | undefined
  const timer = setTimeout(() => {
    idle = requestIdleCallback(callback, { timeout: 1000 })
  }, 300)
  return () => {
    clearTimeout(timer)
    if (idle !== undefined) cancelIdleCallback(idle)
  }
}
