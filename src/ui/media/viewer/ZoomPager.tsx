import { type ReactNode, useLayoutEffect, useState } from 'react'
import { gap, PagerGestures, type PagerOptions } from './PagerGestures'
import styles from './ZoomPager.module.css'

interface Props extends PagerOptions {
  index: number
  /** The pictures at either side are made ready before anybody turns to them. */
  isAhead?: boolean
  children: (index: number) => ReactNode
}

/** Pictures side by side, to be turned, pinched, moved and tapped twice. */
export function ZoomPager({ index, isAhead = true, children, ...options }: Props) {
  const [gestures] = useState(() => new PagerGestures(index, options))
  useLayoutEffect(() => {
    gestures.options = options
    gestures.jumpTo(index)
  })

  const shown = isAhead ? [index - 1, index, index + 1] : [index]
  return (
    <div
      className={styles.pager}
      onPointerDown={gestures.down}
      onPointerMove={gestures.move}
      onPointerUp={gestures.up}
      onPointerCancel={gestures.up}
    >
      <div ref={gestures.attach} className={styles.row}>
        {shown
          .filter((page) => page >= 0 && page < options.count)
          .map((page) => (
            <div
              key={page}
              className={styles.page}
              style={{ left: `calc(${page} * (100% + ${gap}px))` }}
              aria-hidden={page !== index}
            >
              <div ref={(element) => gestures.hold(page, element)} className={styles.zoomed}>
                {children(page)}
              </div>
            </div>
          ))}
      </div>
    </div>
  )
}
