import { flushSync } from 'react-dom'

const resizeCallbacks = new Map<Element, () => void>()
let observer: ResizeObserver | undefined

/**
 * Calls `measure` after the element's first layout and whenever its size has changed, but before the browser paints.
 * Measuring is free at that point, any earlier it forces an extra layout. Returns an unsubscribe function.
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
