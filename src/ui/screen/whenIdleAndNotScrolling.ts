import { whenIdle } from './whenIdle'

/**
 * Like `whenIdle`, but starts over with every scroll event: preloading the code of a page blocks the main thread long
 * enough to make scrolling stutter. Returns a cancel function.
 */
export function whenIdleAndNotScrolling(callback: () => void): () => void {
  let cancelIdle = () => {}
  const cancel = () => {
    cancelIdle()
    removeEventListener('scroll', restart, true)
  }
  const restart = () => {
    cancelIdle()
    cancelIdle = whenIdle(() => {
      cancel()
      callback()
    })
  }
  addEventListener('scroll', restart, { capture: true, passive: true })
  restart()
  return cancel
}
