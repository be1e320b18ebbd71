import { type RefObject, useEffect, useState } from 'react'

/** Rendered beyond the edges of the screen, in design units, so that fast scrolling doesn't show gaps. */
const overscan = 500
/** Rendered first, in design units. The rest of the screen follows a frame later, during the page transition. */
const initialHeight = 400

interface Options {
  /** Has the total height of all rows, and a scrollable ancestor. */
  list: RefObject<HTMLElement | null>
  /** In design units, at the default font size. */
  rowHeight: number
  count: number
}

/** Range of rows to render: the visible ones and some around them. */
export function useVisibleRows({ list, rowHeight, count }: Options): { first: number; end: number } {
  const [{ first, end }, setRange] = useState({ first: 0, end: Math.ceil(initialHeight / rowHeight) })

  useEffect(() => {
    const scroller = findScrollParent(list.current!)
    const overscanRows = Math.ceil(overscan / rowHeight)
    const update = () => {
      if (!list.current) return
      const { top: listTop, height } = list.current.getBoundingClientRect()
      const rowPx = height / count
      if (!rowPx) return
      const scrolledPx = scroller.getBoundingClientRect().top - listTop
      const topRow = Math.floor(scrolledPx / rowPx)
      const newRange = {
        first: topRow - overscanRows,
        end: topRow + 1 + Math.ceil(scroller.clientHeight / rowPx) + overscanRows,
      }
      setRange((range) => (range.first === newRange.first && range.end === newRange.end ? range : newRange))
    }
    const resizeObserver = new ResizeObserver(update)
    resizeObserver.observe(scroller)
    scroller.addEventListener('scroll', update, { passive: true })
    return () => {
      resizeObserver.disconnect()
      scroller.removeEventListener('scroll', update)
    }
  }, [list, rowHeight, count])

  return { first: Math.max(0, first), end: Math.min(count, Math.max(0, end)) }
}

function findScrollParent(element: HTMLElement): HTMLElement {
  const { parentElement: parent } = element
  if (!parent) return element
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : findScrollParent(parent)
}
