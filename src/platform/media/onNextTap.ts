/** Browsers let a page make sound only once it has been touched. Returns the way to stop waiting. */
export function onNextTap(callback: () => void): () => void {
  const waiting = new AbortController()
  const options = { capture: true, signal: waiting.signal }
  const tapped = () => {
    waiting.abort()
    callback()
  }
  document.addEventListener('pointerup', tapped, options)
  document.addEventListener('keydown', tapped, options)
  return () => waiting.abort()
}
