import { type ReactNode, useEffect, useRef } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import styles from './BottomSheet.module.css'

interface Props {
  className?: string
  children: ReactNode
}

/** What a sheet at the bottom stands on. It follows the finger down, and closes when it is let go far or fast. */
export function BottomSheet({ className = '', children }: Props) {
  const sheet = useRef<HTMLElement>(null)
  useEffect(() => closeByDragging(sheet.current!), [])
  return (
    <section ref={sheet} className={`${styles.sheet} ${className}`}>
      <i className={styles.handle} />
      {children}
    </section>
  )
}

function closeByDragging(sheet: HTMLElement): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let start: { x: number; y: number; time: number } | undefined
  let distance = 0

  const move = (next: number) => {
    distance = next
    sheet.style.transform = next ? `translateY(${next}px)` : ''
  }
  const touchStart = (event: TouchEvent) => {
    const isScrolled = event
      .composedPath()
      .some((element) => element instanceof Element && element.scrollTop > 0)
    const { clientX: x, clientY: y } = event.touches[0]!
    start = isScrolled || event.touches.length > 1 ? undefined : { x, y, time: event.timeStamp }
  }
  const touchMove = (event: TouchEvent) => {
    if (!start) return
    const down = event.touches[0]!.clientY - start.y
    const aside = Math.abs(event.touches[0]!.clientX - start.x)
    // Upwards or aside, or once the list in the sheet has begun to scroll, the finger means what lies in the sheet.
    if (!distance && (down <= aside || !event.cancelable)) {
      start = undefined
      return
    }
    event.preventDefault()
    move(Math.max(0, down))
  }
  const touchEnd = (event: TouchEvent) => {
    if (!start || !distance) return
    const isFast = distance > 40 && distance / (event.timeStamp - start.time) > 0.5
    start = undefined
    if (isFast || distance > sheet.offsetHeight / 3) return navigator.pop()
    sheet.animate([{ transform: `translateY(${distance}px)` }, { transform: 'none' }], {
      duration: 200,
      easing: 'ease-out',
    })
    move(0)
  }
  sheet.addEventListener('touchstart', touchStart, { passive: true, signal })
  sheet.addEventListener('touchmove', touchMove, { passive: false, signal })
  sheet.addEventListener('touchend', touchEnd, { signal })
  sheet.addEventListener('touchcancel', touchEnd, { signal })
  return () => listening.abort()
}
