import { GroupAssistantActionType } from '../message/GroupAssistantActionType'
import { assistantId } from '../message/GroupChatMentionUserModel'
import { GroupChatMessageContentType } from '../message/GroupChatMessageContentType'
import type { MessageFields } from '../message/MessageFields'

type Fields = Pick<
  MessageFields,
  'assistant_action_type' | 'content' | 'content_type' | 'inputType' | 'sender_user' | 'streaming_type'
>

/**
 * Whoever is in a group's call has heard this message there. The assistant says one paragraph, and writes down the rest;
 * an answer that it only writes grows word by word, and is marked for it also when it is complete.
 */
export const wasSpokenInCall = (message: Fields): boolean =>
  message.inputType === 1 ||
  (message.sender_user?.id === assistantId &&
    message.assistant_action_type === GroupAssistantActionType.chat &&
    message.content_type === GroupChatMessageContentType.text &&
    message.streaming_type === undefined &&
    !message.content?.includes('\n\n'))
