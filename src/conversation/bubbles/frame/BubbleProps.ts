import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'

/** Props of all message bubbles. Everything else is in `useConversation()`. */
export interface BubbleProps {
  message: GroupChatMessageModel
}
