/** One film of the film viewer. */
export interface VideoItem {
  readonly url: string
  readonly title?: string | undefined
  readonly thumbnail?: string | undefined
  readonly domain?: string | undefined
  readonly originUrl?: string | undefined
}
