import { type RefObject, useEffect, useRef, useState } from 'react'
import { useDrag } from '../../gestures/useDrag'

export type RefreshPhase = 'idle' | 'refreshing' | 'completed'

/** How long the header stays after the refresh, so that a quick one is seen at all. */
const completedDelay = 600
const settleTransition = 'transform 260ms cubic-bezier(0.2, 0.9, 0.25, 1)'

interface Options {
  scroller: RefObject<HTMLElement | null>
  /** Moves with the finger; `--turn` on it tells how far the header is drawn out, from 0 to 1. */
  content: RefObject<HTMLElement | null>
  /** In design units. */
  headerHeight: number
  onRefresh: (() => Promise<unknown>) | undefined
  refreshOnMount: boolean
}

export function usePullToRefresh({ scroller, content, headerHeight, onRefresh, refreshOnMount }: Options) {
  const [phase, setPhase] = useState<RefreshPhase>('idle')
  const isEnabled = onRefresh !== undefined
  const distance = useRef(0)
  const isBusy = useRef(false)

  const fullHeight = () => (headerHeight * scroller.current!.clientWidth) / 393
  const show = (next: number, isSettling = false) => {
    distance.current = next
    const { style } = content.current!
    style.transition = isSettling ? settleTransition : ''
    style.transform = next ? `translateY(${next}px)` : ''
    style.setProperty('--turn', String(Math.min(next / fullHeight(), 1)))
  }
  const refresh = async () => {
    isBusy.current = true
    setPhase('refreshing')
    show(fullHeight(), true)
    await onRefresh?.().catch(() => {})
    if (!content.current) return
    setPhase('completed')
    await new Promise((resolve) => setTimeout(resolve, completedDelay))
    if (!content.current) return
    show(0, true)
    setPhase('idle')
    isBusy.current = false
  }

  const isAtTop = () => scroller.current!.scrollTop <= 0
  const attach = useDrag(
    {
      shouldStart: ({ pointerType }) => pointerType !== 'mouse' && !isBusy.current && isAtTop(),
      acceptsDirection: ({ x, y }) => y > Math.abs(x) && isAtTop(),
      onMove({ y }) {
        const height = fullHeight()
        // The list is held back more the further it is drawn.
        show((2.4 * height * Math.max(0, y)) / (y + 4 * height))
      },
      onEnd() {
        if (distance.current >= fullHeight()) void refresh()
        else show(0, true)
      },
    },
    { preventsScroll: true },
  )
  useEffect(() => (isEnabled ? attach(scroller.current) : undefined), [attach, scroller, isEnabled])

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the list is there
  useEffect(() => {
    if (isEnabled && refreshOnMount) void refresh()
  }, [isEnabled, refreshOnMount])

  return phase
}
