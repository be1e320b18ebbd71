import { useMemo } from 'react'
import { type ErrorCorrection, qrModules } from '../../../platform/qr/qrCode'

interface Props {
  text: string
  errorCorrection?: ErrorCorrection
  /** Of the symbol, 1 to 40; the smallest that holds the text unless a larger one is given. */
  version?: number
  /** Round dots in place of squares. */
  isDotted?: boolean
  className?: string
}

const dotPath = 'm.05 .5a.45 .45 0 1 0 .9 0a.45 .45 0 1 0-.9 0'

/** A text as a code that cameras read. It is dark on nothing: lay it on something light, with a margin. */
export function QrCode({ text, errorCorrection, version, isDotted = false, className }: Props) {
  const modules = useMemo(() => qrModules(text, errorCorrection, version), [text, errorCorrection, version])
  const last = modules.length - 7
  // Readers find a code by the squares in three of its corners: those stay whole.
  const isInCorner = (x: number, y: number) => (x < 7 && (y < 7 || y >= last)) || (x >= last && y < 7)
  const shape = (x: number, y: number) => (isDotted && !isInCorner(x, y) ? dotPath : 'h1v1h-1z')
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
