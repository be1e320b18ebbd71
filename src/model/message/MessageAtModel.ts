/** A user mentioned in the composer, and the name shown there. */
export interface MessageAtModel {
  readonly id: string
  readonly name: string
}
