import type { ReactNode } from 'react'
import { units } from '../../look/units'

interface Props {
  color: string
  blur: number
  padding?: number
  elevation?: number
  /** All corners, or top left, top right, bottom right, bottom left. */
  radius?: number | readonly number[]
  className?: string
  children?: ReactNode
}

/** A pane of coloured glass over what lies behind it. */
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
        padding: units(padding),
        overflow: 'hidden',
        borderRadius: [radius].flat().map(units).join(' '),
        background: color,
        backdropFilter: `blur(${units(blur)})`,
        boxShadow: elevation ? `0 ${units(elevation)} ${units(3 * elevation)} rgb(0 0 0 / 26%)` : undefined,
      }}
    >
      {children}
    </div>
  )
}
