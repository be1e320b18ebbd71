import { scaledLength } from '../../look/scaledLength'
import styles from './BuildShimmerContainer.module.css'

interface Props {
  /** Absent, it fills the width it is offered. */
  width?: number | undefined
  height?: number | undefined
  radius?: number | undefined
  /** Grey for dark media, light for the app's surfaces. */
  tone?: 'light' | 'grey'
}

/** Keeps a place for something that is on its way; a soft light passes over it. */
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
