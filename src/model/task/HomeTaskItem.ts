/*
 * Maps a task's snake_case JSON to camelCase fields, with "" for missing texts but no default for
 * `isInGroup` and `folderId`.
 */
import {
  coercedText,
  type Decoded,
  flag,
  named,
  recordOf,
  required,
  text,
  time,
  withDefault,
} from '../../core/json/Codec'

const textOrEmpty = withDefault('', text)
/**
 * Replaces only `read`: a time that can't be read becomes the moment of reading, while the rest
 * still comes from `required(time)`.
 */
const timeOrNow = { ...required(time), read: (value: unknown) => time.read(value) ?? new Date() }

/** A task that the assistant did for the user, in a conversation of its own. */
export const HomeTaskItem = recordOf({
  id: textOrEmpty,
  title: textOrEmpty,
  summary: textOrEmpty,
  createdAt: named('created_at', timeOrNow),
  updatedAt: named('updated_at', timeOrNow),
  favoured: withDefault(false, flag),
  conversationId: named('conversation_id', textOrEmpty),
  kind: textOrEmpty,
  snippet: textOrEmpty,
  messageId: named('message_id', textOrEmpty),
  isInGroup: named('is_cooperation', flag),
  folderId: named('folder_id', coercedText),
})
export type HomeTaskItem = Decoded<typeof HomeTaskItem>
