/*
 * Reduces a quoted message to a sender, a caption and an optional thumbnail. News, notices and
 * shared content leave the sender undefined, which differs from the empty string for a sender
 * without a name.
 */
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { messageCaption } from '../../../model/message/messageSummary'
import { type Thumbnail, thumbnailOf } from '../../../model/message/thumbnailOf'

export interface QuotePreview {
  /** Missing for what speaks for itself. */
  sender?: string | undefined
  text: string
  thumbnail?: Thumbnail | undefined
}

/** A quoted message on two lines. */
export function quotePreview(quoted: GroupChatMessageModel): QuotePreview {
  const { body, sender_user: sender } = quoted
  const isAlone = body.kind === 'news' || body.kind === 'notice' || ('isShared' in body && body.isShared)
  // An empty nickname is kept and doesn't give way to the username, unlike in senderName.
  const name = sender?.usernick ?? sender?.username ?? ''
  return { sender: isAlone ? undefined : name, text: messageCaption(quoted), thumbnail: thumbnailOf(quoted) }
}
