import { whenIdle } from './whenIdle'

/**
 * Calls back when nobody scrolls, either: reading the code of a page that may be opened next takes long enough to make a
 * list stick to the finger. Returns the way to stop waiting.
 */
export function whenIdleAndNotScrolling(callback: () => void): () => void {
  let stopWaiting = () => {}
  const stop = () => {
    stopWaiting()
    removeEventListener('scroll', wait, true)
  }
  const wait = () => {
    stopWaiting()
    stopWaiting = whenIdle(() => {
      stop()
      callback()
    })
  }
  addEventListener('scroll', wait, { capture: true, passive: true })
  wait()
  return stop
}
