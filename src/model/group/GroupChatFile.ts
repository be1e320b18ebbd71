import { type Decoded, flag, integer, recordOf, required, text } from '../../core/json/Codec'
import { groupId } from './ids'

/** A file that the assistant created in a group. */
export const GroupChatFile = recordOf({
  id: required(text),
  group_id: required(groupId),
  user_id: required(text),
  /** The conversation in which the assistant created the file. */
  object_id: required(text),
  object_type: required(integer),
  artifact_url: text,
  artifact_index: required(integer),
  created_at: required(text),
  updated_at: required(text),
  is_deleted: required(flag),
  title: required(text),
  /** One of `FileKind`. Defaults to `webPage`. */
  icon_type: integer,
  cover: text,
})
export type GroupChatFile = Decoded<typeof GroupChatFile>

export const FileKind = {
  pdf: 1,
  report: 2,
  spreadsheet: 3,
  slides: 4,
  webPage: 5,
  markdown: 6,
  video: 7,
  image: 8,
  imageFile: 9,
} as const
