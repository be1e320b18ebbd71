/** An image in the full-screen viewers and the editor. */
export interface ImageItem {
  readonly url: string
  readonly title?: string | undefined
  readonly thumbnail?: string | undefined
  readonly source?: string | undefined
  readonly sourceUrl?: string | undefined
}
