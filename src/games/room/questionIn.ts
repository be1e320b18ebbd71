import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'

/** Notices may name as their sender whom they are about. */
const speakerOf = ({ message_type: type, sender_user: sender }: GroupChatMessageModel) =>
  type === GroupChatMessageType.system ? undefined : sender?.id

export const isSaidBy = (userId: string, message: GroupChatMessageModel | undefined) =>
  message !== undefined && speakerOf(message) === userId

/**
 * The message of a story, newest first, whose suggestions stand open. "answered" once the user has said something
 * after it, or somebody else has and the story has gone on.
 */
export function questionIn(
  messages: readonly GroupChatMessageModel[],
  userId: string,
): GroupChatMessageModel | 'answered' | undefined {
  let hasGoneOn = false
  for (const message of messages) {
    if (message.preset_replies?.tabs?.length) return message
    const speaker = speakerOf(message)
    if (speaker === userId) return 'answered'
    const isTold = speaker === assistantId || message.notification_type === 'chapter_introduction'
    if (isTold) hasGoneOn = true
    else if (hasGoneOn && speaker) return 'answered'
  }
  return undefined
}
