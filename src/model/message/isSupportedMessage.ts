import { GroupChatMessageContentType } from './GroupChatMessageContentType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import { hasNoticeText, type NoticeWithText } from './noticeText'

const messageTypes: unknown[] = Object.values(GroupChatMessageType)
const contentTypes: unknown[] = Object.values(GroupChatMessageContentType)

/** Notices that are understood without having a text. */
const noticesWithoutText = [
  'quit_game_group',
  'game_aigc_generated',
  'game_aigc_generated_start',
  'set_profile',
  'invite_message',
  'quit_group',
  'game_aigc_insufficient_credits',
] as const

/** What the back end of today may post. An older app gets others, too. */
export type NoticeKey = NoticeWithText | (typeof noticesWithoutText)[number]

/** False for what only a newer version of the app can show. */
export function isSupportedMessage({
  message_type,
  content_type,
  translation,
}: GroupChatMessageModel): boolean {
  if (!messageTypes.includes(message_type) || !contentTypes.includes(content_type)) return false
  if (message_type !== GroupChatMessageType.system || !translation) return true
  const { key = '' } = translation
  return hasNoticeText(key) || noticesWithoutText.some((known) => known === key)
}
