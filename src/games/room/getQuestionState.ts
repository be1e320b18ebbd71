import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'

/** Undefined for system messages, whose `sender_user` may be the member that they are about. */
const getSenderId = ({ message_type: type, sender_user: sender }: GroupChatMessageModel) =>
  type === GroupChatMessageType.system ? undefined : sender?.id

/** True for the narrator and the characters, who may have user ids of their own. */
const isFromStory = (message: GroupChatMessageModel) =>
  message.sender_npc !== undefined ||
  getSenderId(message) === assistantId ||
  message.notification_type === 'chapter_introduction'

export const isSentBy = (userId: string, message: GroupChatMessageModel | undefined) =>
  message !== undefined && getSenderId(message) === userId

const hasPresetReplies = ({ preset_replies }: GroupChatMessageModel) => !!preset_replies?.tabs?.length

/**
 * Finds the latest question in a list of messages, newest first. Returns "answered" if the user has replied since, or
 * if another player has and the story has continued.
 */
export function getQuestionState(
  messages: readonly GroupChatMessageModel[],
  userId: string,
  isQuestion = hasPresetReplies,
): GroupChatMessageModel | 'answered' | undefined {
  let hasStoryContinued = false
  for (const message of messages) {
    if (isQuestion(message)) return message
    if (isSentBy(userId, message)) return 'answered'
    if (isFromStory(message)) hasStoryContinued = true
    else if (hasStoryContinued && getSenderId(message)) return 'answered'
  }
  return undefined
}
