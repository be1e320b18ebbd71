import type { ReactNode } from 'react'
import { units } from '../../look/units'

interface Props {
  /** How far what lies behind is blurred. */
  blur: number
  /** Lies over it. */
  color?: string
  borderRadius?: number
  className?: string
  children?: ReactNode
}

export function FrostedGlassEffect({ blur, color, borderRadius = 0, className, children }: Props) {
  const backdropFilter = blur ? `blur(${units(blur)})` : undefined
  return (
    <div
      className={className}
      style={{
        height: '100%',
        overflow: 'hidden',
        borderRadius: units(borderRadius),
        backdropFilter,
        background: color,
      }}
    >
      {children}
    </div>
  )
}
