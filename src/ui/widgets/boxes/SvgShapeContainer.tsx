import { type ReactNode, useId, useLayoutEffect, useRef, useState } from 'react'
import { gradientDirection } from './Alignment'
import styles from './SvgShapeContainer.module.css'

interface Props {
  /** SVG path data, stretched to the size of the parent. */
  path: string
  colors: readonly string[]
  borderColor: string
  borderWidth?: number
  children?: ReactNode
}

/** Clips its child to any shape, with a gradient background and an outline. */
export function SvgShapeContainer({ path, colors, borderColor, borderWidth = 2, children }: Props) {
  const id = useId()
  const outline = useRef<SVGPathElement>(null)
  const [size, setSize] = useState({ width: 1, height: 1 })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bounding box depends on the path
  useLayoutEffect(() => setSize(outline.current!.getBBox()), [path])

  const { width, height } = size
  return (
    <div className={styles.container}>
      <div
        className={styles.shape}
        style={{
          clipPath: `url(#${CSS.escape(id)})`,
          backgroundImage: `linear-gradient(${gradientDirection('topLeft', 'bottomRight')}, ${colors})`,
        }}
      >
        {children}
      </div>
      <svg
        className={styles.outline}
        viewBox={`0 0 ${width} ${height}`}
        preserveAspectRatio="none"
        aria-hidden
      >
        <clipPath id={id} clipPathUnits="objectBoundingBox">
          <path d={path} transform={`scale(${1 / width} ${1 / height})`} />
        </clipPath>
        <path ref={outline} d={path} stroke={borderColor} strokeWidth={borderWidth} />
      </svg>
    </div>
  )
}
