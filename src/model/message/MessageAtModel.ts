/** A user mentioned in the composer, and the name shown there. */
export interface MessageAtModel {
  readonly id: string
  readonly name: string
  /** Sent instead of `name` if that is a nickname which only the signed-in user knows. */
  readonly publicName?: string
}
