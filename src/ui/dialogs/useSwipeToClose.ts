import { type RefObject, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { isFling, touchSlop, useDrag } from '../gestures/useDrag'

/** So far down, or with so many pixels a second, a light sheet is let go for good. */
const [flickMinDistance, flickMinSpeed] = [150, 300]
/** In milliseconds; what the finger did before says nothing of how fast it is. */
const speedWindowMs = 100

/**
 * The sheet follows the finger down, and closes when it is let go far or fast. For a light one a short way is far, and any
 * flick is fast.
 */
export function useSwipeToClose<Sheet extends HTMLElement>({
  isLight: closesOnFlick = false,
} = {}): RefObject<Sheet | null> {
  const sheet = useRef<Sheet>(null)
  const way = useRef<{ y: number; at: number }[]>([])
  const isLetGo = (distance: number, time: number, now: number) => {
    if (!closesOnFlick) return isFling(distance, time) || distance > sheet.current!.offsetHeight / 3
    const from = way.current.find(({ at }) => now - at <= speedWindowMs)
    const speed = from ? ((distance - from.y) / Math.max(1, now - from.at)) * 1000 : 0
    return distance > flickMinDistance || (distance > touchSlop && speed > flickMinSpeed)
  }
  const move = (distance: number) => {
    sheet.current!.style.transform = distance ? `translateY(${distance}px)` : ''
  }
  const attach = useDrag(
    {
      shouldStart(event) {
        way.current = [{ y: 0, at: event.timeStamp }]
        return event.pointerType !== 'mouse' && !isContentScrolled(event)
      },
      // Upwards or aside, the finger means what lies in the sheet.
      acceptsDirection: ({ x, y }) => y > Math.abs(x),
      onMove({ y }, { timeStamp: at }) {
        way.current.push({ y, at })
        move(Math.max(0, y))
      },
      onEnd({ y }, time, { timeStamp: now }) {
        const distance = Math.max(0, y)
        if (isLetGo(distance, time, now)) return navigator.pop()
        sheet.current!.animate([{ transform: `translateY(${distance}px)` }, { transform: 'none' }], {
          duration: 200,
          easing: 'ease-out',
        })
        move(0)
      },
    },
    { preventsScroll: true },
  )
  useEffect(() => attach(sheet.current), [attach])
  return sheet
}

/** What lies under the finger has to come back to its beginning first. */
const isContentScrolled = (event: PointerEvent) =>
  event.composedPath().some((element) => element instanceof Element && element.scrollTop > 0)
