import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { dragThreshold, useDrag } from '../../ui/gestures/useDrag'
import styles from './CallFloatingButtonWidget.module.css'

/** Distance from the edges of the screen, in pixels. */
const margin = 10

interface DockPosition {
  side: 'left' | 'right'
  /** In pixels. */
  top: number
  /** Dropped beyond the edge of the screen, so that only a tab is visible. */
  isDocked: boolean
}

/**
 * Makes an element draggable. It snaps to the nearer side of the screen, and becomes a tab if dropped beyond the edge.
 */
export function useDragAndDock(initialTop: number) {
  const view = useRef<HTMLDivElement>(null)
  const [position, setPosition] = useState<DockPosition>({ side: 'right', top: initialTop, isDocked: false })
  const droppedRect = useRef<DOMRect | undefined>(undefined)

  // Animates the element from where it was dropped to its new position.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each change of the position
  useLayoutEffect(() => {
    const start = droppedRect.current
    droppedRect.current = undefined
    if (!start || !view.current) return
    const end = view.current.getBoundingClientRect()
    const transform = `translate(${start.left - end.left}px, ${start.top - end.top}px)`
    view.current.animate([{ transform }, { transform: 'none' }], { duration: 300, easing: 'ease-out' })
  }, [position])

  const snapToSide = () => {
    const button = view.current!
    const rect = button.getBoundingClientRect()
    const phone = button.parentElement!.getBoundingClientRect()
    const [left, right] = [rect.left - phone.left, phone.right - rect.right]
    button.style.transform = ''
    droppedRect.current = rect
    setPosition({
      side: left < right ? 'left' : 'right',
      top: Math.max(margin, Math.min(rect.top - phone.top, phone.height - rect.height - margin)),
      isDocked: Math.min(left, right) < 0,
    })
  }

  const attach = useDrag(
    {
      onMove({ x, y }) {
        view.current!.style.transform = `translate(${x}px, ${y}px)`
      },
      onEnd: snapToSide,
    },
    { threshold: dragThreshold },
  )
  useEffect(() => attach(view.current), [attach])

  return {
    isDocked: position.isDocked,
    side: position.side,
    undock: () => setPosition((position) => ({ ...position, isDocked: false })),
    /** Props for the floating element. */
    containerProps: {
      ref: view,
      className: styles.place,
      // Keeps the element on the screen when the phone is rotated or the on-screen keyboard opens.
      style: {
        top: `max(${margin}px, min(${position.top}px, 100% - 70 * var(--u) - ${margin}px))`,
        [position.side]: position.isDocked ? 0 : margin,
      } as CSSProperties,
    },
  }
}
