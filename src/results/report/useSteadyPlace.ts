/*
 * Keeps the reading place across a change of width, by noting the topmost visible part whenever
 * scrolling ends and scrolling back to it after the new layout.
 */
import { type RefObject, useEffect } from 'react'

const parts = 'h1, h2, h3, h4, h5, h6, p, li, tr, figure'

/** What is read at the top of the screen stays there when the phone is turned, though all above it takes another height. */
export function useSteadyPlace(text: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const scroller = text.current!.parentElement!
    const top = () => scroller.getBoundingClientRect().top
    let width = scroller.clientWidth
    let read: { part: Element; share: number } | undefined
    // Must run before the width changes, since afterwards the old layout can't be measured. The
    // first part whose bottom edge lies below the top is the one being read.
    const note = () => {
      const start = top()
      const isRead = (part: Element) => part.getBoundingClientRect().bottom > start
      const part = [...scroller.querySelectorAll(parts)].find(isRead)
      const box = part?.getBoundingClientRect()
      read = box && { part: part!, share: (start - box.top) / Math.max(1, box.height) }
    }
    const observer = new ResizeObserver(() => {
      if (scroller.clientWidth === width) return
      width = scroller.clientWidth
      // At the very top, or before any scrolling has ended, the position is left alone.
      if (!read || scroller.scrollTop === 0) return
      const box = read.part.getBoundingClientRect()
      scroller.scrollTop += box.top + box.height * read.share - top()
    })
    observer.observe(text.current!)
    scroller.addEventListener('scrollend', note)
    return () => {
      observer.disconnect()
      scroller.removeEventListener('scrollend', note)
    }
  }, [text])
}
