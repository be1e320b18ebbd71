import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'

/** What a row of the list gives to the view of its message; all else is in `useConversation()`. */
export interface BubbleProps {
  message: GroupChatMessageModel
}
