/** An image or video from a conversation, for the media viewer. */
export interface MediaItem {
  readonly url: string
  readonly type: 'image' | 'video'
  /** Poster image of a video. */
  readonly cover: string
  /** Small version of an image. */
  readonly thumbnail: string
  readonly size: number
  /** Created by a template. */
  readonly isTemplate: boolean
  /** The back end's id of the message. */
  readonly id?: string | undefined
}
