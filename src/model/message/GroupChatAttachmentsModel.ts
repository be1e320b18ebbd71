import { anything, type Decoded, integer, readOnly, recordOf, text } from '../../core/json/Codec'
import { parseProduct } from '../product/GroupCreateMessageModel'

export const AttachmentCode = { image: 1, audio: 2, file: 3, other: 4, video: 101 } as const

export type AttachmentType = 'image' | 'audio' | 'video' | 'file' | 'unknown'

/** A file attached to a message, or a result created by the assistant. */
export const GroupChatAttachmentsModel = recordOf({
  attachment_url: text,
  attachment_thumbail_url: text,
  /** One of `AttachmentCode`. */
  attachment_type: integer,
  created_at: text,
  file_name: anything,
  file_size: anything,
  size: anything,
  /** For the assistant's results: the conversation in which the result was created. */
  id: text,
  updated_at: text,
  duration_in_seconds: integer,
  title: text,
  attachment_aigc_url: text,
  /** For the assistant's results: the `SearchType` as a string. */
  mode: readOnly(text),
})
export type GroupChatAttachmentsModel = Decoded<typeof GroupChatAttachmentsModel>

/**
 * The type of an attachment to a message with the text `content`. Never returns "file", because the views for files
 * recognize them themselves.
 */
export function getFileType(
  { attachment_type: code }: GroupChatAttachmentsModel,
  content: string,
): AttachmentType {
  if (code === AttachmentCode.image) return 'image'
  if (code === AttachmentCode.audio) return 'audio'
  const kind = parseProduct(content)?.vtype
  return kind === 'image' || kind === 'video' ? kind : 'unknown'
}
