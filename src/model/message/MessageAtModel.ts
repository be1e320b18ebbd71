/** Somebody mentioned in the composer, under the name that stands there. */
export interface MessageAtModel {
  readonly id: string
  readonly name: string
}
