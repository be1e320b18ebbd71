/** A video in the media viewer. */
export interface VideoItem {
  readonly url: string
  readonly title?: string | undefined
  readonly thumbnail?: string | undefined
  readonly domain?: string | undefined
  readonly originUrl?: string | undefined
}
