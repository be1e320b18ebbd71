import { type RefObject, useEffect, useRef, useState } from 'react'
import { useDrag } from '../../gestures/useDrag'
import { designWidth } from '../../look/scaledLength'

export type RefreshPhase = 'idle' | 'refreshing' | 'completed'

/** How long the header stays after refreshing, in ms. Otherwise, users wouldn't notice a quick refresh. */
const completedDelay = 600
const settleTransition = 'transform 260ms cubic-bezier(0.2, 0.9, 0.25, 1)'

interface Options {
  scroller: RefObject<HTMLElement | null>
  /** Moves with the finger. Its `--turn` property is the visible part of the header, from 0 to 1. */
  content: RefObject<HTMLElement | null>
  /** In design units. */
  headerHeight: number
  onRefresh: (() => Promise<unknown>) | undefined
  refreshOnMount: boolean
}

/** Refreshes a list when the user pulls it down far enough. Returns the phase for the header. */
export function usePullToRefresh({ scroller, content, headerHeight, onRefresh, refreshOnMount }: Options) {
  const [phase, setPhase] = useState<RefreshPhase>('idle')
  const isEnabled = onRefresh !== undefined
  const distance = useRef(0)
  const isRefreshing = useRef(false)

  const headerHeightPx = () => (headerHeight * scroller.current!.clientWidth) / designWidth
  const pullTo = (newDistance: number, { isSettling = false } = {}) => {
    distance.current = newDistance
    const { style } = content.current!
    style.transition = isSettling ? settleTransition : ''
    style.transform = newDistance ? `translateY(${newDistance}px)` : ''
    style.setProperty('--turn', String(Math.min(newDistance / headerHeightPx(), 1)))
  }
  const refresh = async () => {
    isRefreshing.current = true
    setPhase('refreshing')
    pullTo(headerHeightPx(), { isSettling: true })
    await onRefresh?.().catch(() => {})
    if (!content.current) return
    setPhase('completed')
    await new Promise((resolve) => setTimeout(resolve, completedDelay))
    if (!content.current) return
    pullTo(0, { isSettling: true })
    setPhase('idle')
    isRefreshing.current = false
  }

  const isAtTop = () => scroller.current!.scrollTop <= 0
  const attach = useDrag(
    {
      shouldStart: ({ pointerType }) => pointerType !== 'mouse' && !isRefreshing.current && isAtTop(),
      acceptsDirection: ({ x, y }) => y > Math.abs(x) && isAtTop(),
      onMove({ y }) {
        const height = headerHeightPx()
        // Rubber band: the resistance grows with the distance.
        pullTo((2.4 * height * Math.max(0, y)) / (y + 4 * height))
      },
      onEnd() {
        if (distance.current >= headerHeightPx()) void refresh()
        else pullTo(0, { isSettling: true })
      },
    },
    { preventsScroll: true },
  )
  useEffect(() => (isEnabled ? attach(scroller.current) : undefined), [attach, scroller, isEnabled])

  // biome-ignore lint/correctness/useExhaustiveDependencies: only refresh once
  useEffect(() => {
    if (isEnabled && refreshOnMount) void refresh()
  }, [isEnabled, refreshOnMount])

  return phase
}
