import { useMemo } from 'react'
import { type ErrorCorrection, qrModules } from '../../../platform/qr/qrCode'

interface Props {
  text: string
  errorCorrection?: ErrorCorrection
  /** Minimum size of the QR code, 1 to 40. It gets larger if the text doesn't fit. */
  version?: number
  /** Draws dots instead of squares. */
  isDotted?: boolean
  className?: string
}

const dotPath = 'm.05 .5a.45 .45 0 1 0 .9 0a.45 .45 0 1 0-.9 0'
const finderSize = 7

/** QR code without a background. To be scannable, it needs a light one with a margin. */
export function QrCode({ text, errorCorrection, version, isDotted = false, className }: Props) {
  const modules = useMemo(() => qrModules(text, errorCorrection, version), [text, errorCorrection, version])
  const finderStart = modules.length - finderSize
  // The finder patterns in three corners stay solid, because scanners look for them.
  const isInFinderPattern = (x: number, y: number) =>
    (x < finderSize && (y < finderSize || y >= finderStart)) || (x >= finderStart && y < finderSize)
  const shape = (x: number, y: number) => (isDotted && !isInFinderPattern(x, y) ? dotPath : 'h1v1h-1z')
  const path = modules
    .flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}${shape(x, y)}` : '')))
    .join('')
  return (
    <svg
      className={className}
      viewBox={`0 0 ${modules.length} ${modules.length}`}
      shapeRendering={isDotted ? undefined : 'crispEdges'}
      aria-hidden
    >
      <path d={path} />
    </svg>
  )
}
