import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { getQuoteMedia, type QuoteMedia } from '../../../model/message/getQuoteMedia'
import { messageTitleOrText } from '../../../model/message/messageSummary'

export interface QuoteCardContent {
  /** Missing for news, notices and shared documents. */
  sender?: string | undefined
  text: string
  thumbnail?: QuoteMedia | undefined
}

/** Returns the preview of a quoted message below a reply. */
export function getQuoteCardContent(quoted: GroupChatMessageModel): QuoteCardContent {
  const { body, sender_user: sender } = quoted
  const isSenderHidden =
    body.kind === 'news' || body.kind === 'notice' || ('isShared' in body && body.isShared)
  const name = sender?.usernick ?? sender?.username ?? ''
  return {
    sender: isSenderHidden ? undefined : name,
    text: messageTitleOrText(quoted),
    thumbnail: getQuoteMedia(quoted),
  }
}
