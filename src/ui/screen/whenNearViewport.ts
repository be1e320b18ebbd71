const pendingCallbacks = new WeakMap<Element, () => void>()
let observer: IntersectionObserver | undefined

/** Calls back once, when the element is about a screen away from being seen. Returns the way to stop waiting. */
export function whenNearViewport(element: Element, callback: () => void): () => void {
  // Where nothing is laid out, everything is near.
  if (!globalThis.IntersectionObserver) {
    callback()
    return () => {}
  }
  observer ??= new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) {
        if (!isIntersecting) continue
        observer!.unobserve(target)
        pendingCallbacks.get(target)?.()
      }
    },
    // Also beyond the edges of a list that scrolls within the page
    { rootMargin: '100%', scrollMargin: '100%' } as IntersectionObserverInit,
  )
  pendingCallbacks.set(element, callback)
  observer.observe(element)
  return () => observer!.unobserve(element)
}
