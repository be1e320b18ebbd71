/*
 * Draws a row of dots, one for each page, with the current one in another color. It keeps no
 * state: the caller moves the highlight by passing another index.
 */
import { scaledLength } from '../../look/scaledLength'
import styles from './AnimatedPageIndicator.module.css'

interface Props {
  /**
   * Counts from 0. Beyond `count - 1`, no dot is highlighted.
   */
  currentIndex: number
  count: number
  activeColor?: string
  inactiveColor?: string
  /**
   * Converted by `scaledLength`, like the height and margin. By default, a dot takes up 4 + 5 + 4
   * = 13 in width.
   */
  width?: number
  height?: number
  /** On each side of a dot. */
  margin?: number
}

export function AnimatedPageIndicator({
  currentIndex,
  count,
  activeColor = '#ff3bdf',
  inactiveColor = '#733d7d',
  width = 5,
  height = 5,
  margin = 4,
}: Props) {
  return (
    <div className={styles.row}>
      {Array.from({ length: count }, (_, index) => (
        <i
          // biome-ignore lint/suspicious/noArrayIndexKey: dots only differ by their index
          key={index}
          style={{
            width: scaledLength(width),
            height: scaledLength(height),
            margin: `0 ${scaledLength(margin)}`,
            background: index === currentIndex ? activeColor : inactiveColor,
          }}
        />
      ))}
    </div>
  )
}
