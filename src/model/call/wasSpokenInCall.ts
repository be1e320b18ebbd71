import { GroupAssistantActionType } from '../message/GroupAssistantActionType'
import { assistantId } from '../message/GroupChatMentionUserModel'
import { callSpeechInputType, GroupChatMessageContentType } from '../message/GroupChatMessageContentType'
import { GroupChatMessageType } from '../message/GroupChatMessageType'
import type { MessageFields } from '../message/MessageFields'

type Fields = Pick<
  MessageFields,
  | 'assistant_action_type'
  | 'content'
  | 'content_type'
  | 'inputType'
  | 'message_type'
  | 'sender_user'
  | 'streaming_type'
>

/**
 * Whether the participants of the group's call have heard this message there. The assistant only reads out answers of
 * one paragraph. Answers that were only written are streamed, and still have a `streaming_type` when they are complete.
 */
export function wasSpokenInCall(message: Fields): boolean {
  if (message.inputType === callSpeechInputType) return true
  const isAnswer =
    message.sender_user?.id === assistantId &&
    message.message_type !== GroupChatMessageType.game_card &&
    message.assistant_action_type === GroupAssistantActionType.chat &&
    message.content_type === GroupChatMessageContentType.text
  const wasStreamed = message.streaming_type !== undefined
  return isAnswer && !wasStreamed && !message.content?.includes('\n\n')
}
