import { useRef } from 'react'
import { useDrag } from '../../ui/gestures/useDrag'

const springBackTransition = 'transform 260ms cubic-bezier(0.2, 0.9, 0.25, 1)'

/**
 * Rubber-band effect: pulling down at the top of a page moves it a little and enlarges its header, by the factor
 * `--stretch` on the first child. Use the result as the `ref` of the scrolling element.
 */
export function useStretchyHeader() {
  const scrollerRef = useRef<HTMLElement>(null)
  const applyStretch = (distance: number, isSettling = false) => {
    const scroller = scrollerRef.current!
    for (const child of scroller.children as Iterable<HTMLElement>) {
      child.style.transition = isSettling ? springBackTransition : ''
      child.style.transform = distance ? `translateY(${distance}px)` : ''
    }
    const header = scroller.firstElementChild as HTMLElement
    header.style.setProperty('--stretch', String(1 + distance / header.clientHeight))
    header.toggleAttribute('data-settling', isSettling)
  }
  return useDrag(
    {
      shouldStart(event) {
        scrollerRef.current = event.currentTarget as HTMLElement
        return event.pointerType !== 'mouse'
      },
      acceptsDirection: ({ x, y }) => y > Math.abs(x) && scrollerRef.current!.scrollTop <= 0,
      // The resistance increases with the distance.
      onMove: ({ y }) => applyStretch((160 * Math.max(0, y)) / (y + 400)),
      onEnd: () => applyStretch(0, true),
    },
    { preventsScroll: true },
  )
}
