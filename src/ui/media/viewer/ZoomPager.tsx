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
  /** What lies on a page; of it, what is `Zoomed` grows under two fingers. */
  children: (index: number) => ReactNode
}

const PageContext = createContext<{ gestures: PagerGestures; page: number } | undefined>(undefined)

/** Pictures side by side, to be turned, pinched, moved and drawn away. */
export function ZoomPager({ index, children, ...options }: Props) {
  const [gestures] = useState(() => new PagerGestures(index, options))
  useLayoutEffect(() => {
    gestures.options = options
    gestures.jumpTo(index)
  })

  // The pictures at either side are made ready before anybody turns to them, where the phone has room for that, but
  // after the one in sight: a large photo takes its time.
  const middle = useDeferredValue(index, Number.NEGATIVE_INFINITY)
  const near = DeviceUtil.isLowRamDevice() ? [] : [middle - 1, middle, middle + 1]
  const shown = [...new Set([index, ...near])].sort((one, other) => one - other)
  return (
    <div
      className={styles.pager}
      onPointerDown={gestures.handlePointerDown}
      onPointerMove={gestures.handlePointerMove}
      onPointerUp={gestures.handlePointerUp}
      onPointerCancel={gestures.handlePointerUp}
    >
      <div ref={gestures.attach} className={styles.row}>
        {shown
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

/** The picture of a page: it fills the page until somebody enlarges it. */
export function Zoomable({ children }: { children: ReactNode }) {
  const { gestures, page } = useContext(PageContext)!
  const hold = useCallback(
    (element: HTMLElement | null) => gestures.registerPage(page, element),
    [gestures, page],
  )
  return (
    <div ref={hold} className={styles.zoomed}>
      {children}
    </div>
  )
}
