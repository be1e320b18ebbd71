/*
 * Moves a card with the finger and, on release, either lets it fly off and reports that, or slides
 * it back. A press stores the start point in a ref, moves are measured against it, and the release
 * clears it, so a move without a press does nothing. Positions go straight to the element's style,
 * without a new render.
 */
import { type PointerEvent, type ReactNode, useRef } from 'react'
import styles from './callCards.module.css'

interface Props {
  onSwiped: () => void
  children: ReactNode
}

/** As far as a card must be drawn before it goes. */
const far = 70

/** A card that a finger sweeps off the screen, upwards or to a side. */
export function SwipeAway({ onSwiped, children }: Props) {
  const card = useRef<HTMLDivElement>(null)
  const start = useRef<{ x: number; y: number; isMoving: boolean } | undefined>(undefined)
  const way = (event: PointerEvent) => {
    const { x, y } = start.current!
    const [right, down] = [event.clientX - x, event.clientY - y]
    // Keeps only the larger direction and turns a downward one into zero: 30 right and 40 up gives
    // { x: 0, y: -40 }, 30 right and 40 down gives no movement.
    return Math.abs(right) > Math.abs(down) ? { x: right, y: 0 } : { x: 0, y: Math.min(0, down) }
  }
  const slide = ({ x, y }: { x: number; y: number }) => `translate(${x}px, ${y}px)`

  const pointerMove = (event: PointerEvent) => {
    if (!start.current) return
    const moved = way(event)
    if (!start.current.isMoving && Math.hypot(moved.x, moved.y) < 8) return
    // From here on the buttons below the finger are not meant.
    if (!start.current.isMoving) card.current!.setPointerCapture(event.pointerId)
    start.current.isMoving = true
    card.current!.style.transform = slide(moved)
  }
  const pointerUp = async (event: PointerEvent) => {
    const view = card.current!
    const moved = start.current?.isMoving ? way(event) : { x: 0, y: 0 }
    // Cleared before the animation, so that moves during its 200 ms no longer shift the card.
    start.current = undefined
    const isGone = Math.hypot(moved.x, moved.y) > far
    // 80 to the right flies on to 480, 80 up to 240. Exactly 70 still goes back.
    const goal = isGone ? { x: moved.x * 6, y: moved.y * 3 } : { x: 0, y: 0 }
    view.style.transform = ''
    if (!moved.x && !moved.y) return
    const path = [{ transform: slide(moved) }, { transform: slide(goal), opacity: isGone ? 0 : 1 }]
    await view.animate(path, { duration: 200, easing: 'ease-out', fill: isGone ? 'forwards' : 'none' })
      .finished
    if (isGone) onSwiped()
  }
  return (
    <div
      ref={card}
      className={styles.card}
      onPointerDown={(event) => {
        start.current = { x: event.clientX, y: event.clientY, isMoving: false }
      }}
      onPointerMove={pointerMove}
      onPointerUp={pointerUp}
      onPointerCancel={pointerUp}
    >
      {children}
    </div>
  )
}
