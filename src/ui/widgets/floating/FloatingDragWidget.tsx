import { type ReactNode, useEffect, useRef } from 'react'
import { claimPointerEvent, dragThreshold, useDrag } from '../../gestures/useDrag'
import { TapHigh } from '../TapHigh'
import styles from './FloatingDragWidget.module.css'

interface Props {
  onTap: () => void
  label: string
  children: ReactNode
}

const diameter = 50
const screenMargin = 10

/** A round button that can be dragged anywhere and glides to the nearer side when it is let go. */
export function FloatingDragWidget({ onTap, label, children }: Props) {
  const button = useRef<HTMLDivElement>(null)
  const position = useRef({ x: 0, y: 0 })
  const grip = useRef({ x: 0, y: 0 })
  const wasDragged = useRef(false)

  const place = (x: number, y: number, isGliding = false) => {
    const view = button.current!
    const { clientWidth: width, clientHeight: height } = view.parentElement!
    position.current = {
      x: clamp(x, screenMargin, width - diameter - screenMargin),
      y: clamp(y, screenMargin, height - diameter - screenMargin),
    }
    view.style.transition = isGliding ? 'translate 300ms ease-out, opacity 150ms' : 'opacity 150ms'
    view.style.translate = `${position.current.x}px ${position.current.y}px`
  }
  const snap = () => {
    const { x, y } = position.current
    const { clientWidth: width } = button.current!.parentElement!
    // Hidden, the page has no sides. The observer calls again when it shows.
    if (!width) return
    place(x + diameter / 2 < width / 2 ? 0 : width, y, true)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: where it first stands is decided once
  useEffect(() => {
    const page = button.current!.parentElement!
    let timer: ReturnType<typeof setTimeout> | undefined
    // The page may get its size later than the button, and another one when the phone is turned.
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = page
      if (!width || !height) return
      if (timer) return snap()
      // What people tap first stands further down.
      place(0.7 * width, 0.4 * height)
      button.current!.hidden = false
      timer = setTimeout(snap, 500)
    })
    observer.observe(page)
    return () => {
      observer.disconnect()
      clearTimeout(timer)
    }
  }, [])

  const attach = useDrag(
    {
      shouldStart(event) {
        claimPointerEvent(event)
        grip.current = position.current
        wasDragged.current = false
        return true
      },
      onMove({ x, y }) {
        wasDragged.current = true
        button.current!.dataset.dragged = ''
        place(grip.current.x + x, grip.current.y + y)
      },
      onEnd() {
        delete button.current!.dataset.dragged
        snap()
      },
    },
    { threshold: dragThreshold },
  )
  useEffect(() => attach(button.current), [attach])
  return (
    // Until it has its place, it would lie over what stands at the top left.
    <div ref={button} className={styles.button} hidden>
      <TapHigh className={styles.face} aria-label={label} onTap={() => wasDragged.current || onTap()}>
        {children}
      </TapHigh>
    </div>
  )
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))
