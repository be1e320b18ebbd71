import { type CSSProperties, type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import { vibration } from '../../platform/vibration/vibration'
import { touchSlop } from './useDrag'

const longPressDelay = 420
const timerTolerance = 50
/** For a link or a picture that is held, an iPhone would show a menu of its own. */
const noTouchCallout: CSSProperties = { WebkitTouchCallout: 'none' }

/**
 * What an element needs to tell a held finger from a tap. `onRelease` runs when the finger that was held lets go.
 * `onMenu` is what the keyboard's menu key and the right mouse button do, which hold nothing.
 */
export function useLongPress(
  onLongPress: ((element: HTMLElement) => void) | undefined,
  onRelease?: () => void,
  onMenu = onLongPress,
) {
  const press = useRef({ x: 0, y: 0, timer: 0, isHeld: false, isDown: false })
  const end = () => {
    clearTimeout(press.current.timer)
    if (press.current.isHeld) onRelease?.()
    press.current.isHeld = false
    press.current.isDown = false
  }
  useEffect(() => () => clearTimeout(press.current.timer), [])
  if (!onLongPress) return {}

  return {
    style: noTouchCallout,
    onPointerDown({ currentTarget, clientX: x, clientY: y, isPrimary, button }: PointerEvent<HTMLElement>) {
      end()
      if (!isPrimary || button !== 0) return
      const wait = (time: number) => {
        const due = performance.now() + time
        press.current.timer = window.setTimeout(() => {
          // A phone that was busy meanwhile may not have heard yet that the finger was lifted.
          if (performance.now() > due + timerTolerance) wait(timerTolerance)
          else answer()
        }, time)
      }
      const answer = () => {
        press.current.isHeld = true
        suppressNextClick(end)
        vibration.vibrate(40)
        onLongPress(currentTarget)
      }
      press.current = { x, y, timer: 0, isHeld: false, isDown: true }
      wait(longPressDelay)
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > touchSlop) end()
    },
    onPointerUp: end,
    onPointerCancel: end,
    onContextMenu(event: MouseEvent<HTMLElement>) {
      // The browser's own menu would come up over ours.
      event.preventDefault()
      event.stopPropagation()
      // A held finger asks for a menu, too, and has been answered.
      const isTouch = (event.nativeEvent as Partial<globalThis.PointerEvent>).pointerType === 'touch'
      if (!isTouch && !press.current.isDown) onMenu?.(event.currentTarget)
    },
  }
}

/**
 * Lifting the finger may count as a tap on whatever has come up beneath it. On a busy phone that tap comes late, and the
 * user's own next one soon: what lies between them is the next touch.
 */
function suppressNextClick(onLetGo: () => void): void {
  const swallow = (event: Event) => {
    event.stopPropagation()
    // A link would lead the whole app away.
    event.preventDefault()
  }
  const letGo = () => {
    // A mouse may be let go over something else.
    onLetGo()
    for (const end of ends) removeEventListener(end, letGo, true)
  }
  const begin = () => {
    removeEventListener('click', swallow, true)
    for (const beginning of beginnings) removeEventListener(beginning, begin, true)
  }
  const ends = ['pointerup', 'pointercancel']
  const beginnings = ['pointerdown', 'keydown']
  for (const end of ends) addEventListener(end, letGo, true)
  for (const beginning of beginnings) addEventListener(beginning, begin, true)
  addEventListener('click', swallow, true)
}
