import { isIOS } from '../device/isIOS'

/** Browsers let a page make sound only once it has been touched. Returns the way to stop waiting. */
export function onNextUserGesture(callback: () => void): () => void {
  const waiting = new AbortController()
  const options = { capture: true, signal: waiting.signal }
  const tapped = () => {
    waiting.abort()
    callback()
  }
  // On an iPhone, a finger that goes up allows nothing yet.
  const taps = isIOS() ? ['touchend', 'click'] : ['pointerup']
  for (const type of [...taps, 'keydown']) document.addEventListener(type, tapped, options)
  return () => waiting.abort()
}
