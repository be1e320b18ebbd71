import { type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { whenNearViewport } from '../../screen/whenNearViewport'
import { CustomRefreshHeader } from './CustomRefreshHeader'
import styles from './RefreshableList.module.css'
import { type FooterState, SmartFooterLay } from './SmartFooterLay'
import { usePullToRefresh } from './usePullToRefresh'

interface Props {
  /** Enables pull-to-refresh. The header stays open until the promise settles. */
  onRefresh?: () => Promise<unknown>
  refreshOnMount?: boolean
  headerHeight?: number
  iconOffset?: number
  /** Called near the end of the list while `footerState` is idle. The caller then updates `footerState`. */
  onLoadMore?: () => void
  footerState?: FooterState
  /** Footer text once everything is loaded. */
  endText?: string
  scrollerRef?: RefObject<HTMLDivElement | null>
  className?: string
  children: ReactNode
}

/** Scrollable list with pull-to-refresh and infinite scrolling. Fills its parent. */
export function RefreshableList({
  onRefresh,
  refreshOnMount = false,
  headerHeight = 60,
  iconOffset,
  onLoadMore,
  footerState = 'idle',
  endText,
  scrollerRef,
  className = '',
  children,
}: Props) {
  const defaultScrollerRef = useRef<HTMLDivElement>(null)
  const scroller = scrollerRef ?? defaultScrollerRef
  const content = useRef<HTMLDivElement>(null)
  const endMarker = useRef<HTMLDivElement>(null)
  const phase = usePullToRefresh({
    scroller,
    content,
    headerHeight,
    onRefresh,
    refreshOnMount,
  })

  const loadMore = useRef(onLoadMore)
  loadMore.current = onLoadMore
  const canLoadMore = onLoadMore !== undefined && footerState === 'idle'
  useEffect(() => {
    if (canLoadMore) return whenNearViewport(endMarker.current!, () => loadMore.current?.())
  }, [canLoadMore])

  return (
    <div ref={scroller} className={`${styles.scroller} ${className}`}>
      <div ref={content} className={styles.content}>
        {onRefresh && (
          <CustomRefreshHeader headerHeight={headerHeight} iconOffset={iconOffset} phase={phase} />
        )}
        {children}
        <div ref={endMarker}>
          {onLoadMore && <SmartFooterLay state={footerState} endText={endText} onRetry={onLoadMore} />}
        </div>
      </div>
    </div>
  )
}
