import type { Dimensions, GroupCreateMessageModel } from '../product/GroupCreateMessageModel'
import type { GroupChatAttachmentsModel } from './GroupChatAttachmentsModel'
import type { TemplateMedia } from './templateMedia'

/**
 * The kind of a message, and the content that depends on it. In the JSON, the kind is a combination of several codes,
 * which only `classifyMessage` interprets.
 */
export type MessageBody = PlainBody | FilesBody | GeneratedMediaBody | DocumentBody | NewsBody | TemplateBody

/** All content is in the message's text or fields. */
export interface PlainBody {
  readonly kind:
    | 'text'
    /** The assistant's answer to a web search. Its images and links are in the payload. */
    | 'search'
    /** A transcript of speech. */
    | 'voice'
    /** Tasks that the group has agreed on or that are pending. See `parseTaskSummary`. */
    | 'tasks'
    /** A notice or game event from the back end. See `notification_type`. */
    | 'notice'
    /** An invitation to the game in `game_info`. */
    | 'game'
    /** A new scene in a game. */
    | 'sceneTransfer'
    /** The assistant has started to create something. The result arrives as a separate message. */
    | 'taskStarted'
    /** A member confirms or cancels the assistant's tasks. */
    | 'taskConfirmation'
    /** Requires a newer version of the app. */
    | 'unknown'
}

/** Attachments, with or without a text. */
export interface FilesBody {
  readonly kind: 'files'
  readonly images: readonly GroupChatAttachmentsModel[]
  readonly videos: readonly GroupChatAttachmentsModel[]
  readonly audios: readonly GroupChatAttachmentsModel[]
  readonly otherFiles: readonly GroupChatAttachmentsModel[]
}

/** An image or video created by the assistant. */
export interface GeneratedMediaBody {
  readonly kind: 'image' | 'video'
  readonly url: string
  /** The image, or the video's poster image. Empty if the video has none. */
  readonly coverUrl: string
  readonly title: string
  readonly size: Dimensions | undefined
}

/** A document created by the assistant. `isShared` if a member shared it as a card. */
export interface DocumentBody {
  readonly kind: 'report' | 'slides'
  readonly isShared?: boolean
  readonly title: string
  readonly product: GroupCreateMessageModel
  /** Candidates for the cover image, best first. */
  readonly coverUrls: readonly string[]
}

export interface NewsBody {
  readonly kind: 'news'
  readonly id: string
  readonly title: string
  readonly summary: string
  readonly imageUrl: string | undefined
}

/** The result of a template, or a template shared by a member. */
export interface TemplateBody {
  readonly kind: 'template'
  readonly name: string
  readonly media: TemplateMedia
}
