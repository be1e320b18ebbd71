import { scaledLength } from '../../look/scaledLength'
import styles from './BuildShimmerContainer.module.css'

interface Props {
  /** Fills its parent by default. */
  width?: number | undefined
  height?: number | undefined
  radius?: number | undefined
  /** `grey` for images and videos, `light` for the app's surfaces. */
  tone?: 'light' | 'grey'
}

/** Loading placeholder with a shimmer animation. */
export function BuildShimmerContainer({ width, height, radius = 0, tone = 'light' }: Props) {
  return (
    <span
      className={`${styles.box} ${styles[tone]}`}
      style={{
        width: width === undefined ? '100%' : scaledLength(width),
        height: height === undefined ? '100%' : scaledLength(height),
        borderRadius: scaledLength(radius),
      }}
    />
  )
}
