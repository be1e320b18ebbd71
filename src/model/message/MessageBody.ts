import type { Dimensions, GroupCreateMessageModel } from '../product/GroupCreateMessageModel'
import type { GroupChatAttachmentsModel } from './GroupChatAttachmentsModel'
import type { TemplateMedia } from './templateMedia'

/**
 * What a message is. On its way it says so by several codes together: `readBody` reads them, and nobody else, so that
 * all who show or name a message agree.
 */
export type MessageBody = PlainBody | FilesBody | GeneratedMediaBody | DocumentBody | NewsBody | TemplateBody

/** All that there is to it is the message's own text, or one of its fields. */
export interface PlainBody {
  readonly kind:
    | 'text'
    /** An answer of the assistant that rests on the web: the pictures and pages are in the payload. */
    | 'search'
    /** Said to the phone, which wrote it down. */
    | 'voice'
    /** Tasks that the group has agreed on, or that still wait: see `taskSummary`. */
    | 'tasks'
    /** Of the back end, also in a game: `notification_type` says of what. */
    | 'notice'
    /** An invitation into the game of `game_info`. */
    | 'game'
    /** A game goes on at another place. */
    | 'scene'
    /** The assistant has begun to make something, which will come as a message of its own. */
    | 'beginning'
    /** Somebody agrees to the assistant's tasks, or calls them off. */
    | 'decision'
    /** Only a later version of the app understands it. */
    | 'unknown'
}

/** What somebody has attached, with or without a text. */
export interface FilesBody {
  readonly kind: 'files'
  readonly images: readonly GroupChatAttachmentsModel[]
  readonly videos: readonly GroupChatAttachmentsModel[]
  readonly audios: readonly GroupChatAttachmentsModel[]
  readonly otherFiles: readonly GroupChatAttachmentsModel[]
}

/** A picture or film by the assistant. */
export interface GeneratedMediaBody {
  readonly kind: 'photo' | 'film'
  readonly url: string
  /** The picture, or the first one of the film; empty when only the film itself can tell. */
  readonly coverUrl: string
  readonly title: string
  readonly size: Dimensions | undefined
}

/** By the assistant, where it was made or forwarded; or shared by somebody as a card. */
export interface DocumentBody {
  readonly kind: 'report' | 'slides'
  readonly isShared?: boolean
  readonly title: string
  readonly product: GroupCreateMessageModel
  /** Addresses of pictures for its cover, the best first. */
  readonly coverUrls: readonly string[]
}

export interface NewsBody {
  readonly kind: 'news'
  readonly id: string
  readonly title: string
  readonly summary: string
  /** Undefined for an article that has none. */
  readonly imageUrl: string | undefined
}

/** What a template has made, or a template that somebody shares. */
export interface TemplateBody {
  readonly kind: 'template'
  readonly name: string
  readonly media: TemplateMedia
}
