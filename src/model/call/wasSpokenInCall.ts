import { GroupAssistantActionType } from '../message/GroupAssistantActionType'
import { assistantId } from '../message/GroupChatMentionUserModel'
import { GroupChatMessageContentType } from '../message/GroupChatMessageContentType'
import type { MessageFields } from '../message/MessageFields'

type Fields = Pick<
  MessageFields,
  'assistant_action_type' | 'content' | 'content_type' | 'inputType' | 'sender_user' | 'streaming_type'
>

/**
 * Whether the participants of the group's call have heard this message there. The assistant only reads out answers of
 * one paragraph. Answers that were only written are streamed, and still have a `streaming_type` when they are complete.
 */
export const wasSpokenInCall = (message: Fields): boolean =>
  message.inputType === 1 ||
  (message.sender_user?.id === assistantId &&
    message.assistant_action_type === GroupAssistantActionType.chat &&
    message.content_type === GroupChatMessageContentType.text &&
    message.streaming_type === undefined &&
    !message.content?.includes('\n\n'))
