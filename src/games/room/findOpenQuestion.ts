import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'

/** Notices may name as their sender whom they are about. */
const getSpeakerId = ({ message_type: type, sender_user: sender }: GroupChatMessageModel) =>
  type === GroupChatMessageType.system ? undefined : sender?.id

/** Characters may speak under ids of their own. */
const isFromStory = (message: GroupChatMessageModel) =>
  message.sender_npc !== undefined ||
  getSpeakerId(message) === assistantId ||
  message.notification_type === 'chapter_introduction'

export const isSentBy = (userId: string, message: GroupChatMessageModel | undefined) =>
  message !== undefined && getSpeakerId(message) === userId

const hasPresetReplies = ({ preset_replies }: GroupChatMessageModel) => !!preset_replies?.tabs?.length

/**
 * The message of a story, newest first, whose suggestions stand open. "answered" once the user has said something
 * after it, or another player has and the story has gone on.
 */
export function findOpenQuestion(
  messages: readonly GroupChatMessageModel[],
  userId: string,
  isQuestion = hasPresetReplies,
): GroupChatMessageModel | 'answered' | undefined {
  let hasGoneOn = false
  for (const message of messages) {
    if (isQuestion(message)) return message
    if (isSentBy(userId, message)) return 'answered'
    if (isFromStory(message)) hasGoneOn = true
    else if (hasGoneOn && getSpeakerId(message)) return 'answered'
  }
  return undefined
}
