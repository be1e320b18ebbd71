import { useMemo } from 'react'
import { type ErrorCorrection, qrModules } from '../../../platform/qr/qrCode'

interface Props {
  text: string
  errorCorrection?: ErrorCorrection
  /** Of the symbol, 1 to 40; the smallest that holds the text unless given. */
  version?: number
  /** Round dots in place of squares. */
  isDotted?: boolean
  className?: string
}

/** A text as a code that cameras read. It is dark on nothing: lay it on something light, with a margin. */
export function QrCode({ text, errorCorrection, version, isDotted = false, className }: Props) {
  const modules = useMemo(() => qrModules(text, errorCorrection, version), [text, errorCorrection, version])
  const shape = isDotted ? 'm0 .5a.45 .45 0 1 0 .9 0a.45 .45 0 1 0-.9 0' : 'h1v1h-1z'
  const path = modules
    .flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}${shape}` : '')))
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
