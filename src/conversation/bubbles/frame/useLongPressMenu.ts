import { useEffect, useRef, useState } from 'react'
import { useLongPress } from '../../../ui/gestures/useLongPress'

/** Held a moment longer, a bubble that has answered the finger opens its menu. */
const menuDelay = 250

/** What a bubble needs to rise under a held finger, and to be reached by the keyboard. `open` gets its element. */
export function useLongPressMenu(open: ((bubble: HTMLElement) => void) | undefined) {
  const [isHeld, setHeld] = useState(false)
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])

  const hold = (bubble: HTMLElement) => {
    setHeld(true)
    timer.current = window.setTimeout(() => open?.(bubble), menuDelay)
  }
  const release = () => {
    setHeld(false)
    clearTimeout(timer.current)
  }
  return {
    'data-held': isHeld,
    tabIndex: open && 0,
    ...useLongPress(open && hold, release, open),
  }
}
