import { type RefObject, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { isFling, maxTapMovement, useDrag } from '../gestures/useDrag'

/** With `closesOnFlick`, a swipe closes the sheet from this distance in px, or from this speed in px/s. */
const [minSwipeDistance, minFlickSpeed] = [150, 300]
/** Only the end of a swipe counts for its speed, because the finger may have paused before. */
const speedWindowMs = 100

/**
 * Lets the user swipe a sheet down, and closes it if the swipe was long or fast. `closesOnFlick` lowers both
 * thresholds.
 */
export function useSwipeToClose<Sheet extends HTMLElement>({
  closesOnFlick = false,
} = {}): RefObject<Sheet | null> {
  const sheet = useRef<Sheet>(null)
  const points = useRef<{ y: number; timeStamp: number }[]>([])
  const shouldClose = (distance: number, duration: number, now: number) => {
    if (!closesOnFlick) return isFling(distance, duration) || distance > sheet.current!.offsetHeight / 3
    const recentPoint = points.current.find(({ timeStamp }) => now - timeStamp <= speedWindowMs)
    const speed = recentPoint
      ? ((distance - recentPoint.y) / Math.max(1, now - recentPoint.timeStamp)) * 1000
      : 0
    const isFlick = distance > maxTapMovement && speed > minFlickSpeed
    return distance > minSwipeDistance || isFlick
  }
  const moveSheet = (distance: number) => {
    sheet.current!.style.transform = distance ? `translateY(${distance}px)` : ''
  }
  const attach = useDrag(
    {
      shouldStart(event) {
        points.current = [{ y: 0, timeStamp: event.timeStamp }]
        return event.pointerType !== 'mouse' && !isContentScrolled(event)
      },
      // Only downward swipes move the sheet.
      acceptsDirection: ({ x, y }) => y > Math.abs(x),
      onMove({ y }, { timeStamp }) {
        points.current.push({ y, timeStamp })
        moveSheet(Math.max(0, y))
      },
      onEnd({ y }, duration, { timeStamp: now }) {
        const distance = Math.max(0, y)
        if (shouldClose(distance, duration, now)) return navigator.pop()
        sheet.current!.animate([{ transform: `translateY(${distance}px)` }, { transform: 'none' }], {
          duration: 200,
          easing: 'ease-out',
        })
        moveSheet(0)
      },
    },
    { preventsScroll: true },
  )
  useEffect(() => attach(sheet.current), [attach])
  return sheet
}

/** While the content isn't at its top, swiping down scrolls it. */
const isContentScrolled = (event: PointerEvent) =>
  event.composedPath().some((element) => element instanceof Element && element.scrollTop > 0)
