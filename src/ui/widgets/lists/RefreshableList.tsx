import { type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { whenNearViewport } from '../../screen/whenNearViewport'
import { CustomRefreshHeader } from './CustomRefreshHeader'
import styles from './RefreshableList.module.css'
import { type FooterState, SmartFooterLay } from './SmartFooterLay'
import { usePullToRefresh } from './usePullToRefresh'

interface Props {
  /** Pulling down reloads; the header stays open until the promise is settled. */
  onRefresh?: () => Promise<unknown>
  /** Begins with a refresh, as if somebody had pulled. */
  refreshOnMount?: boolean
  headerHeight?: number
  iconOffset?: number
  /** Called near the end of the list while the footer is idle; the caller then changes `footer`. */
  onLoadMore?: () => void
  footerState?: FooterState
  /** What the footer says at the end of the list. */
  endText?: string
  /** The element that scrolls, for those who need it. */
  scrollerRef?: RefObject<HTMLDivElement | null>
  className?: string
  children: ReactNode
}

/** Fills its parent and scrolls; reloads when it is pulled down and goes on by itself at its end. */
export function RefreshableList({
  onRefresh,
  refreshOnMount = false,
  headerHeight = 60,
  iconOffset,
  onLoadMore,
  footerState = 'idle',
  endText,
  scrollerRef: givenScroller,
  className = '',
  children,
}: Props) {
  const ownScroller = useRef<HTMLDivElement>(null)
  const scroller = givenScroller ?? ownScroller
  const content = useRef<HTMLDivElement>(null)
  const end = useRef<HTMLDivElement>(null)
  const phase = usePullToRefresh({
    scroller,
    content,
    headerHeight,
    onRefresh,
    refreshOnMount,
  })

  const loadMore = useRef(onLoadMore)
  loadMore.current = onLoadMore
  const mayLoad = onLoadMore !== undefined && footerState === 'idle'
  useEffect(() => {
    if (mayLoad) return whenNearViewport(end.current!, () => loadMore.current?.())
  }, [mayLoad])

  return (
    <div ref={scroller} className={`${styles.scroller} ${className}`}>
      <div ref={content} className={styles.content}>
        {onRefresh && (
          <CustomRefreshHeader headerHeight={headerHeight} iconOffset={iconOffset} phase={phase} />
        )}
        {children}
        <div ref={end}>
          {onLoadMore && <SmartFooterLay state={footerState} endText={endText} onRetry={onLoadMore} />}
        </div>
      </div>
    </div>
  )
}
