import type { CSSProperties, ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'
import type { SvgName } from '../../pictures/SvgName'
import { svgUrl } from '../../pictures/svgUrl'
import { type Alignment, gradientDirection, placeItems } from './Alignment'

/** One length for all sides, or several in the order of CSS: top, right, bottom, left. */
type Insets = number | readonly number[]

interface Props {
  width?: number
  height?: number
  minWidth?: number
  minHeight?: number
  margin?: Insets
  padding?: Insets
  /** Places the child; the box then takes all the width it is offered. */
  alignment?: Alignment
  radius?: number
  topLeftRadius?: number
  topRightRadius?: number
  boxColor?: string
  /** A gradient in place of the colour. */
  jBColors?: readonly string[]
  stops?: readonly number[]
  begin?: Alignment
  end?: Alignment
  borderColor?: string
  /** Without it the border is as thin as the screen can show. */
  borderWith?: number
  image?: SvgName
  children?: ReactNode
}

/** A box from one call, for the places where a style of its own would be too much. */
export function ContainerBox({
  topLeftRadius = 0,
  topRightRadius = 0,
  boxColor = '#fff',
  begin = 'centerLeft',
  end = 'centerRight',
  borderColor = 'transparent',
  ...box
}: Props) {
  const { radius, jBColors, stops, image, alignment } = box
  const steps = jBColors?.map((color, index) => (stops ? `${color} ${stops[index]! * 100}%` : color))
  const style: CSSProperties = {
    width: length(box.width),
    height: length(box.height),
    minWidth: length(box.minWidth),
    minHeight: length(box.minHeight),
    margin: insets(box.margin),
    padding: insets(box.padding),
    ...(alignment && { display: 'grid', placeItems: placeItems(alignment) }),
    borderRadius: insets(radius ?? [topLeftRadius, topRightRadius, 0, 0]),
    border: `${box.borderWith ? scaledLength(box.borderWith) : '0.1px'} solid ${borderColor}`,
    backgroundColor: steps ? undefined : boxColor,
    backgroundImage: [
      image && `url(${svgUrl(image)})`,
      steps && `linear-gradient(${gradientDirection(begin, end)}, ${steps})`,
    ]
      .filter(Boolean)
      .join(', '),
    backgroundSize: '100% 100%',
    backgroundOrigin: 'border-box',
  }
  return <div style={style}>{box.children}</div>
}

const length = (value: number | undefined) => (value === undefined ? undefined : scaledLength(value))
const insets = (lengths: Insets | undefined) =>
  lengths === undefined ? undefined : [lengths].flat().map(scaledLength).join(' ')
