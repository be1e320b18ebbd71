/** A picture or film of a conversation, as the viewer shows it. */
export interface MediaItem {
  readonly url: string
  readonly type: 'image' | 'video'
  /** The still picture of a film. */
  readonly cover: string
  /** The small form of a picture. */
  readonly thumbnail: string
  readonly size: number
  /** A template has made it. */
  readonly isTemplate: boolean
  /** The back end's id of the message. */
  readonly id?: string | undefined
}
