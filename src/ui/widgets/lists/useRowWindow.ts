import { type RefObject, useEffect, useState } from 'react'

/** Drawn beyond the edges of the screen, so that a quick finger finds rows there. */
const margin = 9
/** A screen full: the first drawing must be quick. */
const atFirst = { first: 0, end: 14 }

interface Options {
  /** As high as all its rows together, within an element that scrolls. */
  list: RefObject<HTMLElement | null>
  /** In design units. */
  rowHeight: number
  count: number
}

/** Which rows of a long list have to be drawn: those on the screen and some around them. */
export function useRowWindow({ list, rowHeight, count }: Options): { first: number; end: number } {
  const [{ first, end }, setWindow] = useState(atFirst)

  useEffect(() => {
    const view = scrollerOf(list.current!)
    const update = () => {
      const row = (rowHeight * view.clientWidth) / 393
      if (!row || !list.current) return
      const above = view.getBoundingClientRect().top - list.current.getBoundingClientRect().top
      const top = Math.floor(above / row)
      const next = { first: top - margin, end: top + 1 + Math.ceil(view.clientHeight / row) + margin }
      setWindow((window) => (window.first === next.first && window.end === next.end ? window : next))
    }
    const resized = new ResizeObserver(update)
    resized.observe(view)
    view.addEventListener('scroll', update, { passive: true })
    return () => {
      resized.disconnect()
      view.removeEventListener('scroll', update)
    }
  }, [list, rowHeight])

  return { first: Math.max(0, first), end: Math.min(count, end) }
}

function scrollerOf(element: HTMLElement): HTMLElement {
  const { parentElement: parent } = element
  if (!parent) return element
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}
