import { type RefObject, useLayoutEffect, useState } from 'react'

/** Drawn beyond the edges of the screen, so that a quick finger finds rows there. */
const margin = 12
/** The window moves in steps: most of what is scrolled draws nothing anew. */
const step = 6

interface Options {
  /** As high as all its rows together, within an element that scrolls. */
  list: RefObject<HTMLElement | null>
  /** In design units. */
  rowHeight: number
  count: number
}

/** Which rows of a long list have to be drawn: those on the screen and some around them. */
export function useRowWindow({ list, rowHeight, count }: Options): { first: number; end: number } {
  const [first, setFirst] = useState(0)
  const [shown, setShown] = useState(0)

  useLayoutEffect(() => {
    const view = scrollerOf(list.current!)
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
  }, [list, rowHeight])

  // The list may have become shorter under the finger.
  const start = Math.min(first, Math.max(0, count - shown - margin))
  return { first: start, end: Math.min(count, first + shown + 2 * margin) }
}

function scrollerOf(element: HTMLElement): HTMLElement {
  const { parentElement: parent } = element
  if (!parent) return element
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}
