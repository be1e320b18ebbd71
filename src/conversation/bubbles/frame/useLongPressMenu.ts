import { useEffect, useRef, useState } from 'react'
import { useLongPress } from '../../../ui/gestures/useLongPress'

/** Time between the enlargement of a held bubble and its menu, in ms. */
const menuDelay = 250

/** Returns props for a bubble that opens a menu on a long press or by keyboard. `open` gets the bubble's element. */
export function useLongPressMenu(open: ((bubble: HTMLElement) => void) | undefined) {
  const [isHeld, setHeld] = useState(false)
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])

  const handleLongPress = (bubble: HTMLElement) => {
    setHeld(true)
    timer.current = window.setTimeout(() => open?.(bubble), menuDelay)
  }
  const handleRelease = () => {
    setHeld(false)
    clearTimeout(timer.current)
  }
  return {
    'data-held': isHeld,
    tabIndex: open && 0,
    ...useLongPress(open && handleLongPress, handleRelease, open),
  }
}
