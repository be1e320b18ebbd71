import { type RefObject, useEffect, useState } from 'react'

/** So much is drawn beyond the edges of the screen, in design units: a quick finger finds rows there. */
const overscan = 500
/** So much is drawn at once; the rest of the screen follows within a frame, while its page still comes in. */
const initialHeight = 400

interface Options {
  /** As high as all its rows together, within an element that scrolls. */
  list: RefObject<HTMLElement | null>
  /** In design units; more where the type is larger. */
  rowHeight: number
  count: number
}

/** Which rows of a long list have to be drawn: those on the screen and some around them. */
export function useVisibleRows({ list, rowHeight, count }: Options): { first: number; end: number } {
  const [{ first, end }, setWindow] = useState({ first: 0, end: Math.ceil(initialHeight / rowHeight) })

  useEffect(() => {
    const view = findScrollParent(list.current!)
    const around = Math.ceil(overscan / rowHeight)
    const update = () => {
      if (!list.current) return
      const { top: start, height } = list.current.getBoundingClientRect()
      const row = height / count
      if (!row) return
      const above = view.getBoundingClientRect().top - start
      const top = Math.floor(above / row)
      const next = { first: top - around, end: top + 1 + Math.ceil(view.clientHeight / row) + around }
      setWindow((window) => (window.first === next.first && window.end === next.end ? window : next))
    }
    const resized = new ResizeObserver(update)
    resized.observe(view)
    view.addEventListener('scroll', update, { passive: true })
    return () => {
      resized.disconnect()
      view.removeEventListener('scroll', update)
    }
  }, [list, rowHeight, count])

  return { first: Math.max(0, first), end: Math.min(count, Math.max(0, end)) }
}

function findScrollParent(element: HTMLElement): HTMLElement {
  const { parentElement: parent } = element
  if (!parent) return element
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : findScrollParent(parent)
}
