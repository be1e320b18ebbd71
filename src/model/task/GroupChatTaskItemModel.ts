/*
 * Describes a task item whose fields, including the ids and both timestamps, are all read as text.
 */
import { type Decoded, recordOf, text } from '../../core/json/Codec'

export const GroupChatTaskItemModel = recordOf({
  id: text,
  group_id: text,
  user_id: text,
  task_id: text,
  message_id: text,
  title: text,
  content: text,
  created_at: text,
  updated_at: text,
})
export type GroupChatTaskItemModel = Decoded<typeof GroupChatTaskItemModel>
