import { GroupChatMessageContentType } from './GroupChatMessageContentType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import { hasNoticeText, type NoticeWithText } from './noticeText'

const messageTypes: unknown[] = Object.values(GroupChatMessageType)
const contentTypes: unknown[] = Object.values(GroupChatMessageContentType)

/** Supported notices without a translated text. */
const noticesWithoutText = [
  'quit_game_group',
  'game_aigc_generated',
  'game_aigc_generated_start',
  'set_profile',
  'invite_message',
  'quit_group',
  'game_aigc_insufficient_credits',
] as const

/** All notices that the current back end may post. Older versions of the app don't know all of them. */
export type NoticeKey = NoticeWithText | (typeof noticesWithoutText)[number]

/** False if the message requires a newer version of the app. */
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
