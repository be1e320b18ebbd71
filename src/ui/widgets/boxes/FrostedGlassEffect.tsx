/*
 * Blurs and tints what lies behind its children, fills the height of its parent and clips the
 * content to its rounded corners.
 */
import type { ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'

interface Props {
  /** Blur radius of the background. */
  blur: number
  /** Tint. */
  color?: string
  borderRadius?: number
  className?: string
  children?: ReactNode
}

export function FrostedGlassEffect({ blur, color, borderRadius = 0, className, children }: Props) {
  // Without a blur, the property is left out, as even `blur(0)` would create a stacking context.
  const backdropFilter = blur ? `blur(${scaledLength(blur)})` : undefined
  return (
    <div
      className={className}
      style={{
        height: '100%',
        overflow: 'hidden',
        borderRadius: scaledLength(borderRadius),
        backdropFilter,
        background: color,
      }}
    >
      {children}
    </div>
  )
}
