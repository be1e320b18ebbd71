import { type RefObject, useEffect, useState } from 'react'

/**
 * Which pages of a scrolling element are in sight, or nearly so when there is time for more. The pages are the
 * children of its only child.
 */
export function usePagesNearViewport(
  scroller: RefObject<HTMLElement | null>,
  hasTime: boolean,
): ReadonlySet<number> {
  // Who opens something begins with its first page: that needn't wait until it was laid out.
  const [near, setNear] = useState<ReadonlySet<number>>(new Set([0]))

  useEffect(() => {
    const root = scroller.current!
    const pages = [...root.firstElementChild!.children]
    const update = (entries: IntersectionObserverEntry[]) =>
      setNear((before) => {
        const after = new Set(before)
        for (const { target, isIntersecting } of entries) {
          if (isIntersecting) after.add(pages.indexOf(target))
          else after.delete(pages.indexOf(target))
        }
        return after
      })
    const observer = new IntersectionObserver(update, { root, rootMargin: hasTime ? '70%' : '0%' })
    for (const page of pages) observer.observe(page)
    return () => observer.disconnect()
  }, [scroller, hasTime])

  return near
}
