import { type RefObject, useEffect, useState } from 'react'

/**
 * The indexes of the pages that are visible in a scrolling element, or close to it with `includesNearby`. The pages are
 * the children of its only child.
 */
export function usePagesNearViewport(
  scroller: RefObject<HTMLElement | null>,
  includesNearby: boolean,
): ReadonlySet<number> {
  // The first page is visible at the start, so render it without waiting for the observer.
  const [pagesNearViewport, setPagesNearViewport] = useState<ReadonlySet<number>>(new Set([0]))

  useEffect(() => {
    const root = scroller.current!
    const pages = [...root.firstElementChild!.children]
    const update = (entries: IntersectionObserverEntry[]) =>
      setPagesNearViewport((previous) => {
        const next = new Set(previous)
        for (const { target, isIntersecting } of entries) {
          if (isIntersecting) next.add(pages.indexOf(target))
          else next.delete(pages.indexOf(target))
        }
        return next
      })
    const observer = new IntersectionObserver(update, { root, rootMargin: includesNearby ? '70%' : '0%' })
    for (const page of pages) observer.observe(page)
    return () => observer.disconnect()
  }, [scroller, includesNearby])

  return pagesNearViewport
}
