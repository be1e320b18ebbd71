import { type ReactNode, useEffect, useRef } from 'react'
import { dragThreshold, type Point, useDrag } from '../../ui/gestures/useDrag'
import styles from './callCards.module.css'

interface Props {
  onDismiss: () => void
  children: ReactNode
}

/** In pixels. */
const dismissDistance = 70

/** A card that can be swiped off the screen, upwards or sideways. */
export function SwipeToDismiss({ onDismiss, children }: Props) {
  const card = useRef<HTMLDivElement>(null)
  const attach = useDrag(
    {
      onMove(movement) {
        card.current!.style.transform = toTranslate(snapToAxis(movement))
      },
      async onEnd(movement) {
        const view = card.current!
        const offset = snapToAxis(movement)
        const isDismissed = Math.hypot(offset.x, offset.y) > dismissDistance
        // A dismissed card flies off the screen, the others go back.
        const target = isDismissed ? { x: offset.x * 6, y: offset.y * 3 } : { x: 0, y: 0 }
        view.style.transform = ''
        const keyframes = [
          { transform: toTranslate(offset) },
          { transform: toTranslate(target), opacity: isDismissed ? 0 : 1 },
        ]
        await view.animate(keyframes, {
          duration: 200,
          easing: 'ease-out',
          fill: isDismissed ? 'forwards' : 'none',
        }).finished
        if (isDismissed) onDismiss()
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

/** Limits the movement to the main direction: up, left or right. */
const snapToAxis = ({ x, y }: Point): Point =>
  Math.abs(x) > Math.abs(y) ? { x, y: 0 } : { x: 0, y: Math.min(0, y) }

const toTranslate = ({ x, y }: Point) => `translate(${x}px, ${y}px)`
