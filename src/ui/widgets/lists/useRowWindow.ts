import { type RefObject, useLayoutEffect, useState } from 'react'

/** Drawn beyond the edges of the screen, so that a quick finger finds rows there. */
const margin = 12
/** The window moves in steps: most of what is scrolled draws nothing anew. */
const step = 6

interface Options {
  scroller: RefObject<HTMLElement | null>
  /** Lies in the scroller and is as high as all its rows. */
  list: RefObject<HTMLElement | null>
  rowHeight: number
  count: number
}

/** Which rows of a long list have to be drawn: those on the screen and some around them. `rowHeight` is in design units. */
export function useRowWindow({ scroller, list, rowHeight, count }: Options): { first: number; end: number } {
  const [first, setFirst] = useState(0)
  const [shown, setShown] = useState(0)

  useLayoutEffect(() => {
    const view = scroller.current!
    const update = () => {
      const row = (rowHeight * view.clientWidth) / 393
      if (!row || !list.current) return
      const above = view.getBoundingClientRect().top - list.current.getBoundingClientRect().top
      setFirst(Math.max(0, Math.floor(above / row / step) * step - margin))
      setShown(Math.ceil(view.clientHeight / row) + step)
    }
    update()
    const resized = new ResizeObserver(update)
    resized.observe(view)
    view.addEventListener('scroll', update, { passive: true })
    return () => {
      resized.disconnect()
      view.removeEventListener('scroll', update)
    }
  }, [scroller, list, rowHeight])

  // The list may have become shorter under the finger.
  const start = Math.min(first, Math.max(0, count - shown - margin))
  return { first: start, end: Math.min(count, first + shown + 2 * margin) }
}
