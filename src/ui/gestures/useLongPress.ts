import { type CSSProperties, type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import { vibration } from '../../platform/vibration/vibration'
import { maxTapMovement } from './useDrag'

const longPressDelay = 420
const timerTolerance = 50
/** Suppresses the menu that iOS shows for a long press on a link or image. */
const noTouchCallout: CSSProperties = { WebkitTouchCallout: 'none' }

/**
 * Props for an element that can be long-pressed. `onRelease` is called when the finger is lifted after a long press,
 * `onMenu` for a right-click and the keyboard's menu key.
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
      const startTimer = (delay: number) => {
        const dueAt = performance.now() + delay
        press.current.timer = window.setTimeout(() => {
          // Wait for a `pointerup` that may still be queued after the main thread was busy.
          const isLate = performance.now() > dueAt + timerTolerance
          if (isLate) startTimer(timerTolerance)
          else triggerLongPress()
        }, delay)
      }
      const triggerLongPress = () => {
        press.current.isHeld = true
        suppressNextClick(end)
        vibration.vibrate(40)
        onLongPress(currentTarget)
      }
      press.current = { x, y, timer: 0, isHeld: false, isDown: true }
      startTimer(longPressDelay)
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > maxTapMovement) end()
    },
    onPointerUp: end,
    onPointerCancel: end,
    onContextMenu(event: MouseEvent<HTMLElement>) {
      event.preventDefault()
      event.stopPropagation()
      // A long press on a touchscreen fires `contextmenu`, too. The timer handles that one.
      const isTouch = (event.nativeEvent as Partial<globalThis.PointerEvent>).pointerType === 'touch'
      // Not all browsers report a `pointerType` here.
      const isLongPress = isTouch || press.current.isDown
      if (!isLongPress) onMenu?.(event.currentTarget)
    },
  }
}

/**
 * Swallows the click that the browser may fire when the finger is lifted, as it would hit whatever has opened under the
 * finger. That click can be late on a busy phone, so this lasts until the next touch or key press, not for a fixed time.
 */
function suppressNextClick(onRelease: () => void): void {
  const swallow = (event: Event) => {
    event.stopPropagation()
    // A link would navigate away from the app.
    event.preventDefault()
  }
  const handleRelease = () => {
    // The element itself gets no `pointerup` if a mouse button is released elsewhere.
    onRelease()
    for (const endEvent of endEvents) removeEventListener(endEvent, handleRelease, true)
  }
  const stopSwallowing = () => {
    removeEventListener('click', swallow, true)
    for (const startEvent of startEvents) removeEventListener(startEvent, stopSwallowing, true)
  }
  const endEvents = ['pointerup', 'pointercancel']
  const startEvents = ['pointerdown', 'keydown']
  for (const endEvent of endEvents) addEventListener(endEvent, handleRelease, true)
  for (const startEvent of startEvents) addEventListener(startEvent, stopSwallowing, true)
  addEventListener('click', swallow, true)
}
