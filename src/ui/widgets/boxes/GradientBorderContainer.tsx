import type { ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'
import styles from './GradientBorderContainer.module.css'

interface Props {
  strokeWidth: number
  /** CSS gradients. Several are blended into one border. */
  gradients: readonly string[]
  borderRadius: number
  width?: number
  height?: number
  /** Clips the child to the rounded corners. */
  isClipped?: boolean
  className?: string
  children?: ReactNode
}

/** Gradient border around the child's box. */
export function GradientBorderContainer({
  strokeWidth,
  gradients,
  borderRadius,
  width,
  height,
  isClipped = false,
  className = '',
  children,
}: Props) {
  // A single gradient lies outside the box. Several are centered on its edge.
  const outset = gradients.length > 1 ? strokeWidth / 2 : strokeWidth
  return (
    <div
      className={`${styles.container} ${className}`}
      style={{
        width: width === undefined ? undefined : scaledLength(width),
        height: height === undefined ? undefined : scaledLength(height),
        borderRadius: scaledLength(borderRadius),
      }}
    >
      {isClipped ? <div className={styles.clipped}>{children}</div> : children}
      {gradients.map((gradient, index) => (
        <i
          // biome-ignore lint/suspicious/noArrayIndexKey: two gradients may be the same
          key={index}
          className={styles.border}
          style={{
            inset: scaledLength(-outset),
            borderWidth: scaledLength(strokeWidth),
            borderRadius: scaledLength(borderRadius + outset),
            backgroundImage: gradient,
            opacity: 1 / gradients.length,
          }}
        />
      ))}
    </div>
  )
}
