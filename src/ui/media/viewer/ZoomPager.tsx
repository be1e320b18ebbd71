import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useDeferredValue,
  useLayoutEffect,
  useState,
} from 'react'
import { DeviceUtil } from '../../../core/DeviceUtil'
import { PagerGestures, type PagerOptions, pageGap } from './PagerGestures'
import styles from './ZoomPager.module.css'

interface Props extends PagerOptions {
  index: number
  /** Renders a page. Only the part in `Zoomable` can be zoomed. */
  children: (index: number) => ReactNode
}

const PageContext = createContext<{ gestures: PagerGestures; page: number } | undefined>(undefined)

/** Images side by side, one per page, with gestures to swipe, zoom, pan and drag them away. */
export function ZoomPager({ index, children, ...options }: Props) {
  const [gestures] = useState(() => new PagerGestures(index, options))
  useLayoutEffect(() => {
    gestures.options = options
    gestures.jumpTo(index)
  })

  // Prerenders the pages next to the current one, unless the phone is low on memory. Deferred, so that decoding their
  // images doesn't delay the visible one.
  const deferredIndex = useDeferredValue(index, Number.NEGATIVE_INFINITY)
  const nearbyPages = DeviceUtil.isLowRamDevice() ? [] : [deferredIndex - 1, deferredIndex, deferredIndex + 1]
  const renderedPages = [...new Set([index, ...nearbyPages])].sort((one, other) => one - other)
  return (
    <div
      className={styles.pager}
      onPointerDown={gestures.handlePointerDown}
      onPointerMove={gestures.handlePointerMove}
      onPointerUp={gestures.handlePointerUp}
      onPointerCancel={gestures.handlePointerUp}
    >
      <div ref={gestures.attach} className={styles.row}>
        {renderedPages
          .filter((page) => page >= 0 && page < options.count)
          .map((page) => (
            <div
              key={page}
              className={styles.page}
              style={{ left: `calc(${page} * (100% + ${pageGap}px))` }}
              aria-hidden={page !== index}
            >
              <PageContext value={{ gestures, page }}>{children(page)}</PageContext>
            </div>
          ))}
      </div>
    </div>
  )
}

/** The part of a page that can be zoomed, which is usually the image. Fills the page. */
export function Zoomable({ children }: { children: ReactNode }) {
  const { gestures, page } = useContext(PageContext)!
  const register = useCallback(
    (element: HTMLElement | null) => gestures.registerPage(page, element),
    [gestures, page],
  )
  return (
    <div ref={register} className={styles.zoomed}>
      {children}
    </div>
  )
}
