import { type ReactNode, useEffect, useRef } from 'react'
import { dragThreshold, type Point, useDrag } from '../../ui/gestures/useDrag'
import styles from './callCards.module.css'

interface Props {
  onDismiss: () => void
  children: ReactNode
}

/** As far as a card must be drawn before it goes. */
const dismissDistance = 70

/** A card that a finger sweeps off the screen, upwards or to a side. */
export function SwipeToDismiss({ onDismiss, children }: Props) {
  const card = useRef<HTMLDivElement>(null)
  const attach = useDrag(
    {
      onMove(by) {
        card.current!.style.transform = toTranslate(snapToAxis(by))
      },
      async onEnd(by) {
        const view = card.current!
        const moved = snapToAxis(by)
        const isGone = Math.hypot(moved.x, moved.y) > dismissDistance
        const goal = isGone ? { x: moved.x * 6, y: moved.y * 3 } : { x: 0, y: 0 }
        view.style.transform = ''
        const path = [
          { transform: toTranslate(moved) },
          { transform: toTranslate(goal), opacity: isGone ? 0 : 1 },
        ]
        await view.animate(path, { duration: 200, easing: 'ease-out', fill: isGone ? 'forwards' : 'none' })
          .finished
        if (isGone) onDismiss()
      },
    },
    { threshold: dragThreshold },
  )
  useEffect(() => attach(card.current), [attach])
  return (
    <div ref={card} className={styles.card}>
      {children}
    </div>
  )
}

/** Straight up or to a side, whichever the finger means. */
const snapToAxis = ({ x, y }: Point): Point =>
  Math.abs(x) > Math.abs(y) ? { x, y: 0 } : { x: 0, y: Math.min(0, y) }

const toTranslate = ({ x, y }: Point) => `translate(${x}px, ${y}px)`
