import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'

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
    const { sender_user: sender, payload, notification_type: notice } = message
    if (sender?.id === userId) return 'answered'
    const isTold = payload?.event_key === 'tencent_game_message' || notice === 'chapter_introduction'
    if (isTold) hasGoneOn = true
    else if (hasGoneOn && sender && sender.id !== assistantId) return 'answered'
  }
  return undefined
}
