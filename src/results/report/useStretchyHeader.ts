import { useRef } from 'react'
import { useDrag } from '../../ui/gestures/useDrag'

const springBackTransition = 'transform 260ms cubic-bezier(0.2, 0.9, 0.25, 1)'

/**
 * Drawn down at its top, a page gives way a little and its head grows: `--stretch` on the first child says how much.
 * Give the scrolling element what this returns as its `ref`.
 */
export function useStretchyHeader() {
  const touched = useRef<HTMLElement>(null)
  const show = (distance: number, isSettling = false) => {
    const scroller = touched.current!
    for (const part of scroller.children as Iterable<HTMLElement>) {
      part.style.transition = isSettling ? springBackTransition : ''
      part.style.transform = distance ? `translateY(${distance}px)` : ''
    }
    const head = scroller.firstElementChild as HTMLElement
    head.style.setProperty('--stretch', String(1 + distance / head.clientHeight))
    head.toggleAttribute('data-settling', isSettling)
  }
  return useDrag(
    {
      shouldStart(event) {
        touched.current = event.currentTarget as HTMLElement
        return event.pointerType !== 'mouse'
      },
      acceptsDirection: ({ x, y }) => y > Math.abs(x) && touched.current!.scrollTop <= 0,
      // Held back more the further it is drawn.
      onMove: ({ y }) => show((160 * Math.max(0, y)) / (y + 400)),
      onEnd: () => show(0, true),
    },
    { preventsScroll: true },
  )
}
