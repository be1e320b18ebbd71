/*
 * Wraps its children in a box with a translucent effect and an optional shadow, all set by inline
 * styles in scaled lengths. Content that reaches past the rounded corners is cut off.
 */
import type { ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'

interface Props {
  color: string
  blur: number
  padding?: number
  /**
   * Sets the shadow's offset, with three times as much blur: 4 gives 4 and 12. At 0 there's no
   * shadow.
   */
  elevation?: number
  /** All corners, or top left, top right, bottom right, bottom left. */
  radius?: number | readonly number[]
  className?: string
  children?: ReactNode
}

/** Tinted box that blurs its background. */
export function BlurryContainer({
  color,
  blur,
  padding = 0,
  elevation = 0,
  radius = 0,
  className,
  children,
}: Props) {
  return (
    <div
      className={className}
      style={{
        padding: scaledLength(padding),
        overflow: 'hidden',
        borderRadius: [radius].flat().map(scaledLength).join(' '),
        background: color,
        backdropFilter: `blur(${scaledLength(blur)})`,
        boxShadow: elevation
          ? `0 ${scaledLength(elevation)} ${scaledLength(3 * elevation)} rgb(0 0 0 / 26%)`
          : undefined,
      }}
    >
      {children}
    </div>
  )
}
