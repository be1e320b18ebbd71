import { type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { whenNear } from '../../screen/whenNear'
import { CustomRefreshHeader } from './CustomRefreshHeader'
import styles from './RefreshableList.module.css'
import { type FooterState, SmartFooterLay } from './SmartFooterLay'
import { usePullToRefresh } from './usePullToRefresh'

interface Props {
  /** Pulling down reloads; the header stays open until the promise is settled. */
  onRefresh?: () => Promise<unknown>
  /** Begins with a refresh, as if somebody had pulled. */
  refreshesAtStart?: boolean
  headerHeight?: number
  iconOffset?: number
  /** Called near the end of the list while the footer is idle; the caller then changes `footer`. */
  onLoadMore?: () => void
  footer?: FooterState
  /** What the footer says at the end of the list. */
  endText?: string
  /** The element that scrolls, for those who need it. */
  scroller?: RefObject<HTMLDivElement | null>
  className?: string
  children: ReactNode
}

/** Fills its parent and scrolls; reloads when it is pulled down and goes on by itself at its end. */
export function RefreshableList({
  onRefresh,
  refreshesAtStart = false,
  headerHeight = 60,
  iconOffset,
  onLoadMore,
  footer = 'idle',
  endText,
  scroller: givenScroller,
  className = '',
  children,
}: Props) {
  const ownScroller = useRef<HTMLDivElement>(null)
  const scroller = givenScroller ?? ownScroller
  const content = useRef<HTMLDivElement>(null)
  const end = useRef<HTMLDivElement>(null)
  const phase = usePullToRefresh({ scroller, content, headerHeight, onRefresh, refreshesAtStart })

  const loadMore = useRef(onLoadMore)
  loadMore.current = onLoadMore
  const mayLoad = onLoadMore !== undefined && footer === 'idle'
  useEffect(() => {
    if (mayLoad) return whenNear(end.current!, () => loadMore.current?.())
  }, [mayLoad])

  return (
    <div ref={scroller} className={`${styles.scroller} ${className}`}>
      <div ref={content} className={styles.content}>
        {onRefresh && (
          <CustomRefreshHeader headerHeight={headerHeight} iconOffset={iconOffset} phase={phase} />
        )}
        {children}
        <div ref={end}>
          {onLoadMore && <SmartFooterLay state={footer} endText={endText} onRetry={onLoadMore} />}
        </div>
      </div>
    </div>
  )
}
