import { flushSync } from 'react-dom'

const resizeCallbacks = new Map<Element, () => void>()
let observer: ResizeObserver | undefined

/**
 * Calls back when the element has been laid out, and each time its size has changed, but before anything is painted.
 * Measuring costs nothing then; earlier, it would have the browser lay out the page once more. Returns the way to stop.
 */
export function observeSize(element: Element, measure: () => void): () => void {
  observer ??= new ResizeObserver((entries) =>
    flushSync(() => {
      for (const { target } of entries) resizeCallbacks.get(target)?.()
    }),
  )
  resizeCallbacks.set(element, measure)
  observer.observe(element)
  return () => {
    resizeCallbacks.delete(element)
    observer?.unobserve(element)
  }
}
