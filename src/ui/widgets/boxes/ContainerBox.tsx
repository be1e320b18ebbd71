/*
 * Translates its props into one inline style for a div. Numbers become scaled lengths through
 * `length` and `insets`, and the alignment and gradient names become CSS through the helpers of
 * `Alignment`. The background is either a plain color or a gradient, and an image can go with
 * both.
 */
import type { CSSProperties, ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'
import type { SvgName } from '../../pictures/SvgName'
import { svgUrl } from '../../pictures/svgUrl'
import { type Alignment, gradientDirection, placeItemsValue } from './Alignment'

/** One length for all sides, or several in the order of CSS: top, right, bottom, left. */
type Insets = number | readonly number[]

interface Props {
  width?: number
  height?: number
  minWidth?: number
  minHeight?: number
  margin?: Insets
  padding?: Insets
  /** Position of the child. */
  alignment?: Alignment
  /**
   * Applies to all corners and overrides the two radii below, which leave the bottom corners
   * square.
   */
  radius?: number
  topLeftRadius?: number
  topRightRadius?: number
  boxColor?: string
  /** Gradient colors, instead of `boxColor`. */
  jBColors?: readonly string[]
  /**
   * Position of each gradient color, from 0 to 1. If given, it needs an entry per color;
   * otherwise, CSS spaces the colors evenly.
   */
  stops?: readonly number[]
  begin?: Alignment
  end?: Alignment
  borderColor?: string
  /** Hairline by default. */
  borderWith?: number
  /**
   * Lies above the gradient, because CSS paints the first background layer on top. It's stretched
   * to the box, border included.
   */
  image?: SvgName
  children?: ReactNode
}

/** Box styled by its props, where separate CSS would be overkill. */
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
  // "red" with the stop 0.5 becomes "red 50%". The array is joined with commas when it's put into
  // the gradient's string below.
  const colorStops = jBColors?.map((color, index) => (stops ? `${color} ${stops[index]! * 100}%` : color))
  const style: CSSProperties = {
    width: length(box.width),
    height: length(box.height),
    minWidth: length(box.minWidth),
    minHeight: length(box.minHeight),
    margin: insets(box.margin),
    padding: insets(box.padding),
    ...(alignment && { display: 'grid', placeItems: placeItemsValue(alignment) }),
    borderRadius: insets(radius ?? [topLeftRadius, topRightRadius, 0, 0]),
    border: `${box.borderWith ? scaledLength(box.borderWith) : '0.1px'} solid ${borderColor}`,
    backgroundColor: colorStops ? undefined : boxColor,
    backgroundImage: [
      image && `url(${svgUrl(image)})`,
      colorStops && `linear-gradient(${gradientDirection(begin, end)}, ${colorStops})`,
    ]
      .filter(Boolean)
      .join(', '),
    backgroundSize: '100% 100%',
    backgroundOrigin: 'border-box',
  }
  return <div style={style}>{box.children}</div>
}

/**
 * Undefined leaves the property out of the style, while 0 is kept as a real length.
 */
const length = (value: number | undefined) => (value === undefined ? undefined : scaledLength(value))
const insets = (lengths: Insets | undefined) =>
  lengths === undefined ? undefined : [lengths].flat().map(scaledLength).join(' ')
