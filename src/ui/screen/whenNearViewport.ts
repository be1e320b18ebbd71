const pendingCallbacks = new WeakMap<Element, () => void>()
let observer: IntersectionObserver | undefined

/** Calls back once, when the element is within a screen of the viewport. Returns a cancel function. */
export function whenNearViewport(element: Element, callback: () => void): () => void {
  // Without layout, as in unit tests, everything counts as near.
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
    // `rootMargin` doesn't extend the edges of a list that scrolls within the page, `scrollMargin` does.
    { rootMargin: '100%', scrollMargin: '100%' } as IntersectionObserverInit,
  )
  pendingCallbacks.set(element, callback)
  observer.observe(element)
  return () => observer!.unobserve(element)
}
