import { type PointerEvent, type ReactNode, useEffect, useRef } from 'react'
import { TapHigh } from '../TapHigh'
import styles from './FloatingDragWidget.module.css'

interface Props {
  onTap: () => void
  label: string
  children: ReactNode
}

const size = 50
const margin = 10

/** A round button that can be dragged anywhere and glides to the nearer side when it is let go. */
export function FloatingDragWidget({ onTap, label, children }: Props) {
  const button = useRef<HTMLDivElement>(null)
  const position = useRef({ x: 0, y: 0 })
  const grip = useRef<{ x: number; y: number } | undefined>(undefined)
  const wasDragged = useRef(false)

  const place = (x: number, y: number, isGliding = false) => {
    const view = button.current!
    const { clientWidth: width, clientHeight: height } = view.parentElement!
    position.current = {
      x: clamp(x, margin, width - size - margin),
      y: clamp(y, margin, height - size - margin),
    }
    view.style.transition = isGliding ? 'translate 300ms ease-out, opacity 150ms' : 'opacity 150ms'
    view.style.translate = `${position.current.x}px ${position.current.y}px`
  }
  const snap = () => {
    const { x, y } = position.current
    const { clientWidth: width } = button.current!.parentElement!
    place(x + size / 2 < width / 2 ? 0 : width, y, true)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: where it first stands is decided once
  useEffect(() => {
    const { clientWidth: width, clientHeight: height } = button.current!.parentElement!
    place(0.7 * width, 0.7 * height)
    const timer = setTimeout(snap, 500)
    return () => clearTimeout(timer)
  }, [])

  const pointerDown = (event: PointerEvent) => {
    event.stopPropagation()
    grip.current = { x: event.clientX - position.current.x, y: event.clientY - position.current.y }
    wasDragged.current = false
  }
  const pointerMove = (event: PointerEvent) => {
    if (!grip.current) return
    const [x, y] = [event.clientX - grip.current.x, event.clientY - grip.current.y]
    if (!wasDragged.current && Math.hypot(x - position.current.x, y - position.current.y) < 6) return
    if (!wasDragged.current) button.current!.setPointerCapture(event.pointerId)
    wasDragged.current = true
    button.current!.dataset.dragged = ''
    place(x, y)
  }
  const pointerUp = () => {
    grip.current = undefined
    delete button.current!.dataset.dragged
    if (wasDragged.current) snap()
  }
  return (
    <div
      ref={button}
      className={styles.button}
      onPointerDown={pointerDown}
      onPointerMove={pointerMove}
      onPointerUp={pointerUp}
      onPointerCancel={pointerUp}
    >
      <TapHigh className={styles.face} aria-label={label} onTap={() => wasDragged.current || onTap()}>
        {children}
      </TapHigh>
    </div>
  )
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))
