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

/** Round button that can be dragged anywhere, and glides to the nearer side when released. */
export function FloatingDragWidget({ onTap, label, children }: Props) {
  const button = useRef<HTMLDivElement>(null)
  const position = useRef({ x: 0, y: 0 })
  const dragStart = useRef({ x: 0, y: 0 })
  const wasDragged = useRef(false)

  const moveTo = (x: number, y: number, isGliding = false) => {
    const view = button.current!
    const { clientWidth: width, clientHeight: height } = view.parentElement!
    position.current = {
      x: clamp(x, screenMargin, width - diameter - screenMargin),
      y: clamp(y, screenMargin, height - diameter - screenMargin),
    }
    view.style.transition = isGliding ? 'translate 300ms ease-out, opacity 150ms' : 'opacity 150ms'
    view.style.translate = `${position.current.x}px ${position.current.y}px`
  }
  const snapToNearerSide = () => {
    const { x, y } = position.current
    const { clientWidth: width } = button.current!.parentElement!
    // A hidden page has no width. The observer calls this again once the page is visible.
    if (!width) return
    const isOnLeftHalf = x + diameter / 2 < width / 2
    moveTo(isOnLeftHalf ? 0 : width, y, true)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only sets the initial position
  useEffect(() => {
    const page = button.current!.parentElement!
    let timer: ReturnType<typeof setTimeout> | undefined
    // The page may not have a size yet, and gets another one when the phone is rotated.
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = page
      if (!width || !height) return
      const hasPosition = timer !== undefined
      if (hasPosition) return snapToNearerSide()
      // Start above the middle, where the button isn't in the way of users' first taps.
      moveTo(0.7 * width, 0.4 * height)
      button.current!.hidden = false
      timer = setTimeout(snapToNearerSide, 500)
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
        dragStart.current = position.current
        wasDragged.current = false
        return true
      },
      onMove({ x, y }) {
        wasDragged.current = true
        button.current!.dataset.dragged = ''
        moveTo(dragStart.current.x + x, dragStart.current.y + y)
      },
      onEnd() {
        delete button.current!.dataset.dragged
        snapToNearerSide()
      },
    },
    { threshold: dragThreshold },
  )
  useEffect(() => attach(button.current), [attach])
  return (
    // Hidden until it has a position. Otherwise, it would cover the top left corner.
    <div ref={button} className={styles.button} hidden>
      <TapHigh className={styles.face} aria-label={label} onTap={() => wasDragged.current || onTap()}>
        {children}
      </TapHigh>
    </div>
  )
}

const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(max, value))
