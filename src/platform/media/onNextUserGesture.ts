import { isIOS } from '../device/isIOS'

/** Calls back on the next tap or key press, because browsers block sound before one. Returns a cancel function. */
export function onNextUserGesture(callback: () => void): () => void {
  const abortController = new AbortController()
  const options = { capture: true, signal: abortController.signal }
  const handleGesture = () => {
    abortController.abort()
    callback()
  }
  // On iOS, `pointerup` doesn't count as a user gesture.
  const tapEvents = isIOS() ? ['touchend', 'click'] : ['pointerup']
  for (const type of [...tapEvents, 'keydown']) document.addEventListener(type, handleGesture, options)
  return () => abortController.abort()
}
