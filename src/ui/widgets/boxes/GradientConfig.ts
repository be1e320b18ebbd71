export type GradientType = 'linear' | 'radial'

/** A spot of color on a background. */
export interface GradientConfig {
  readonly type: GradientType
  readonly colors: readonly string[]
  /** Position of each color, from 0 to 1. */
  readonly stops: readonly number[]
  /** In design units, relative to the background's top left corner. */
  readonly rect: {
    readonly left: number
    readonly top: number
    readonly right: number
    readonly bottom: number
  }
}
