import type { ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'
import styles from './GradientBorderContainer.module.css'

interface Props {
  strokeWidth: number
  /** As CSS writes them; several blend into one border. */
  gradients: readonly string[]
  borderRadius: number
  width?: number
  height?: number
  /** Cuts the child to the rounded corners. */
  isClipped?: boolean
  className?: string
  children?: ReactNode
}

/** A border in all the colours of a gradient, just outside the child's box. */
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
  // One gradient lies outside the box; several blend into a ring on its edge.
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
          // biome-ignore lint/suspicious/noArrayIndexKey: two layers may be alike, and their order is all they have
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
