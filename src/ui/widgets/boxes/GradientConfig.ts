export type GradientType = 'linear' | 'radial'

/** One soft spot of colour on a ground. */
export interface GradientConfig {
  readonly type: GradientType
  readonly colors: readonly string[]
  /** Where each colour stands, from 0 to 1. */
  readonly stops: readonly number[]
  /** Where it is painted, from the ground's top left corner. */
  readonly rect: {
    readonly left: number
    readonly top: number
    readonly right: number
    readonly bottom: number
  }
}
