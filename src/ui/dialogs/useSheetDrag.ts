import { type RefObject, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { isThrown, slack, useDrag } from '../gestures/useDrag'

/** So far down, or with so many pixels a second, a light sheet is let go for good. */
const [lightWay, lightSpeed] = [150, 300]
/** In milliseconds; what the finger did before says nothing of how fast it is. */
const lastMoment = 100

/**
 * The sheet follows the finger down, and closes when it is let go far or fast. For a light one a short way is far, and any
 * flick is fast.
 */
export function useSheetDrag<Sheet extends HTMLElement>({ isLight = false } = {}): RefObject<Sheet | null> {
  const sheet = useRef<Sheet>(null)
  const way = useRef<{ y: number; at: number }[]>([])
  const isLetGo = (distance: number, time: number, now: number) => {
    if (!isLight) return isThrown(distance, time) || distance > sheet.current!.offsetHeight / 3
    const from = way.current.find(({ at }) => now - at <= lastMoment)
    const speed = from ? ((distance - from.y) / Math.max(1, now - from.at)) * 1000 : 0
    return distance > lightWay || (distance > slack && speed > lightSpeed)
  }
  const move = (distance: number) => {
    sheet.current!.style.transform = distance ? `translateY(${distance}px)` : ''
  }
  const attach = useDrag(
    {
      starts(event) {
        way.current = [{ y: 0, at: event.timeStamp }]
        return event.pointerType !== 'mouse' && !isScrolled(event)
      },
      // Upwards or aside, the finger means what lies in the sheet.
      accepts: ({ x, y }) => y > Math.abs(x),
      move({ y }, { timeStamp: at }) {
        way.current.push({ y, at })
        move(Math.max(0, y))
      },
      end({ y }, time, { timeStamp: now }) {
        const distance = Math.max(0, y)
        if (isLetGo(distance, time, now)) return navigator.pop()
        sheet.current!.animate([{ transform: `translateY(${distance}px)` }, { transform: 'none' }], {
          duration: 200,
          easing: 'ease-out',
        })
        move(0)
      },
    },
    { holdsScroll: true },
  )
  useEffect(() => attach(sheet.current), [attach])
  return sheet
}

/** What lies under the finger has to come back to its beginning first. */
const isScrolled = (event: PointerEvent) =>
  event.composedPath().some((element) => element instanceof Element && element.scrollTop > 0)
