import { type RefObject, useEffect, useRef, useState } from 'react'

export type RefreshPhase = 'idle' | 'refreshing' | 'completed'

/** How long the header stays after the refresh, so that a quick one is seen at all. */
const completedTime = 600
const settle = 'transform 260ms cubic-bezier(0.2, 0.9, 0.25, 1)'

interface Options {
  scroller: RefObject<HTMLElement | null>
  /** Moves with the finger; `--turn` on it tells how far the header is drawn out, from 0 to 1. */
  content: RefObject<HTMLElement | null>
  /** In design units. */
  headerHeight: number
  onRefresh: (() => Promise<unknown>) | undefined
  refreshesAtStart: boolean
}

export function usePullToRefresh({ scroller, content, headerHeight, onRefresh, refreshesAtStart }: Options) {
  const [phase, setPhase] = useState<RefreshPhase>('idle')
  const refreshing = useRef(onRefresh)
  refreshing.current = onRefresh
  const isEnabled = onRefresh !== undefined

  useEffect(() => {
    if (!isEnabled) return
    const list = scroller.current!
    const height = (headerHeight * list.clientWidth) / 393
    let start: Touch | undefined
    let distance = 0
    let isBusy = false
    let isGone = false

    const show = (next: number, isSettling = false) => {
      distance = next
      const { style } = content.current!
      style.transition = isSettling ? settle : ''
      style.transform = next ? `translateY(${next}px)` : ''
      style.setProperty('--turn', String(Math.min(next / height, 1)))
    }
    const refresh = async () => {
      isBusy = true
      setPhase('refreshing')
      show(height, true)
      await refreshing.current?.().catch(() => {})
      if (isGone) return
      setPhase('completed')
      await new Promise((resolve) => setTimeout(resolve, completedTime))
      if (isGone) return
      show(0, true)
      setPhase('idle')
      isBusy = false
    }

    const touchStart = ({ touches }: TouchEvent) => {
      start = !isBusy && list.scrollTop <= 0 && touches.length === 1 ? touches[0] : undefined
    }
    const touchMove = (event: TouchEvent) => {
      if (!start) return
      const down = event.touches[0]!.clientY - start.clientY
      const aside = Math.abs(event.touches[0]!.clientX - start.clientX)
      if (!distance && (down <= aside || list.scrollTop > 0)) {
        start = undefined
        return
      }
      if (event.cancelable) event.preventDefault()
      // The list is held back more the further it is drawn.
      show((2.4 * height * Math.max(0, down)) / (down + 4 * height))
    }
    const touchEnd = () => {
      if (start && distance >= height) void refresh()
      else if (start && distance) show(0, true)
      start = undefined
    }

    list.addEventListener('touchstart', touchStart, { passive: true })
    list.addEventListener('touchmove', touchMove, { passive: false })
    list.addEventListener('touchend', touchEnd)
    list.addEventListener('touchcancel', touchEnd)
    if (refreshesAtStart) void refresh()
    return () => {
      isGone = true
      list.removeEventListener('touchstart', touchStart)
      list.removeEventListener('touchmove', touchMove)
      list.removeEventListener('touchend', touchEnd)
      list.removeEventListener('touchcancel', touchEnd)
    }
  }, [scroller, content, headerHeight, isEnabled, refreshesAtStart])

  return phase
}
