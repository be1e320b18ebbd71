import {
  anyAsText,
  type Decoded,
  flag,
  named,
  recordOf,
  required,
  text,
  time,
  withDefault,
} from '../../core/json/Codec'

const words = withDefault('', text)
const timeOrNow = { ...required(time), read: (value: unknown) => time.read(value) ?? new Date() }

/** One of the user's own conversations with the assistant, in which it has done a task. */
export const HomeTaskItem = recordOf({
  id: words,
  title: words,
  summary: words,
  createdAt: named('created_at', timeOrNow),
  updatedAt: named('updated_at', timeOrNow),
  favoured: withDefault(false, flag),
  conversationId: named('conversation_id', words),
  kind: words,
  snippet: words,
  messageId: named('message_id', words),
  isInGroup: named('is_cooperation', flag),
  folderId: named('folder_id', anyAsText),
})
export type HomeTaskItem = Decoded<typeof HomeTaskItem>
