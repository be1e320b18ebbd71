/*
 * Draws a plain background with a spot of color for each gradient. The container sets size, color
 * and corners, and `gradientSpotStyle` turns each config into the position and CSS gradient of one
 * element.
 */
import { scaledLength } from '../../look/scaledLength'
import styles from './GradientBackgroundContainer.module.css'
import type { GradientConfig } from './GradientConfig'

interface Props {
  /** Fills its parent by default. */
  width?: number
  height?: number
  backgroundColor: string
  borderRadius?: number
  /**
   * Should all differ, because the JSON of each serves as its React key.
   */
  gradients: readonly GradientConfig[]
}

export function GradientBackgroundContainer({
  width,
  height,
  backgroundColor,
  borderRadius = 0,
  gradients,
}: Props) {
  return (
    <div
      className={styles.background}
      style={{
        width: width === undefined ? '100%' : scaledLength(width),
        height: height === undefined ? '100%' : scaledLength(height),
        borderRadius: scaledLength(borderRadius),
        backgroundColor,
      }}
    >
      {gradients.map((gradient) => (
        <i key={JSON.stringify(gradient)} className={styles.spot} style={gradientSpotStyle(gradient)} />
      ))}
    </div>
  )
}

/**
 * Edges may be negative, which puts a spot partly outside the container. A radial one gets a
 * circle that fits the shorter side: 500 by 852 gives a radius of 250. Every color needs a stop.
 */
function gradientSpotStyle({ type, colors, stops, rect }: GradientConfig) {
  const width = rect.right - rect.left
  const height = rect.bottom - rect.top
  const colorStops = colors.map((color, index) => `${color} ${stops[index]! * 100}%`).join(', ')
  return {
    left: scaledLength(rect.left),
    top: scaledLength(rect.top),
    width: scaledLength(width),
    height: scaledLength(height),
    backgroundImage:
      type === 'radial'
        ? `radial-gradient(circle ${scaledLength(Math.min(width, height) / 2)}, ${colorStops})`
        : `linear-gradient(to right, ${colorStops})`,
  }
}
