/*
 * Remembers, after each scroll, which text element is at the top of the scroller and how far it
 * has been read. When the width changes, it scrolls so that the same point is at the top again.
 */
import { type RefObject, useEffect } from 'react'

const anchorSelector = 'h1, h2, h3, h4, h5, h6, p, li, tr, figure'

/** Scroll anchoring: when the phone is rotated, keeps the text at the top of the screen in place. */
export function useScrollAnchoringOnResize(text: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const scroller = text.current!.parentElement!
    const getScrollerTop = () => scroller.getBoundingClientRect().top
    let width = scroller.clientWidth
    let anchor: { element: Element; fraction: number } | undefined
    const saveAnchor = () => {
      const scrollerTop = getScrollerTop()
      const isVisible = (element: Element) => element.getBoundingClientRect().bottom > scrollerTop
      const element = [...scroller.querySelectorAll(anchorSelector)].find(isVisible)
      const box = element?.getBoundingClientRect()
      // An element 200 px high that starts 50 px above the top gives 0.25. The minimum of 1
      // prevents a division by zero.
      anchor = box && { element: element!, fraction: (scrollerTop - box.top) / Math.max(1, box.height) }
    }
    const observer = new ResizeObserver(() => {
      // Text that only grows in height, as when content loads, needs no correction.
      if (scroller.clientWidth === width) return
      width = scroller.clientWidth
      if (!anchor || scroller.scrollTop === 0) return
      const box = anchor.element.getBoundingClientRect()
      // If that element is now 400 px high and starts 300 px above the top, this adds -300 + 100 =
      // -200.
      scroller.scrollTop += box.top + box.height * anchor.fraction - getScrollerTop()
    })
    observer.observe(text.current!)
    scroller.addEventListener('scrollend', saveAnchor)
    return () => {
      observer.disconnect()
      scroller.removeEventListener('scrollend', saveAnchor)
    }
  }, [text])
}
