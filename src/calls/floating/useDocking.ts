import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { dragThreshold, useDrag } from '../../ui/gestures/useDrag'
import styles from './CallFloatingButtonWidget.module.css'

interface DockPosition {
  side: 'left' | 'right'
  /** In pixels. */
  top: number
  /** Pushed over the edge: only a tab shows. */
  isDocked: boolean
}

/** Lets something float over the screen: it glides to the nearer side, and half outside it becomes a tab there. */
export function useDocking(firstTop: number) {
  const view = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<DockPosition>({ side: 'right', top: firstTop, isDocked: false })
  const letGoAt = useRef<DOMRect | undefined>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: after each change of the place
  useLayoutEffect(() => {
    const from = letGoAt.current
    letGoAt.current = undefined
    if (!from || !view.current) return
    const to = view.current.getBoundingClientRect()
    const way = `translate(${from.left - to.left}px, ${from.top - to.top}px)`
    view.current.animate([{ transform: way }, { transform: 'none' }], { duration: 300, easing: 'ease-out' })
  }, [place])

  const letGo = () => {
    const button = view.current!
    const from = button.getBoundingClientRect()
    const phone = button.parentElement!.getBoundingClientRect()
    const [left, right] = [from.left - phone.left, phone.right - from.right]
    button.style.transform = ''
    letGoAt.current = from
    setPlace({
      side: left < right ? 'left' : 'right',
      top: Math.max(10, Math.min(from.top - phone.top, phone.height - from.height - 10)),
      isDocked: Math.min(left, right) < 0,
    })
  }

  const attach = useDrag(
    {
      onMove({ x, y }) {
        view.current!.style.transform = `translate(${x}px, ${y}px)`
      },
      onEnd: letGo,
    },
    { threshold: dragThreshold },
  )
  useEffect(() => attach(view.current), [attach])

  return {
    isDocked: place.isDocked,
    side: place.side,
    undock: () => setPlace((place) => ({ ...place, isDocked: false })),
    /** For the element that floats. */
    containerProps: {
      ref: view,
      className: styles.place,
      // The screen gets lower when the phone is turned, or a keyboard opens.
      style: {
        top: `max(10px, min(${place.top}px, 100% - 70 * var(--u) - 10px))`,
        [place.side]: place.isDocked ? 0 : 10,
      } as CSSProperties,
    },
  }
}
