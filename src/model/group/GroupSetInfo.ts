import { type Decoded, flag, integer, listOf, recordOf, text } from '../../core/json/Codec'
import { groupId, imGroupId } from './ids'

/** A group's settings. */
export const GroupSetInfo = recordOf({
  third_chat_group_id: imGroupId,
  name: text,
  is_manually_edited: flag,
  is_pre_existing_artifact: flag,
  created_at: text,
  is_deleted: flag,
  bind_user_id: text,
  /** Whether anyone can find and join the group. */
  discoverable: flag,
  id: groupId,
  third_audio_group_id: text,
  source: integer,
  cardinality: integer,
  updated_at: text,
  /** One of `GroupType`. */
  group_type: integer,
  /** The last part of the group's invitation link. */
  share_code: text,
  hashtags: listOf(recordOf({ id: text, tag: text })),
  /** The assistant's name in this group. Older responses use `zorvi_name` instead. */
  zorvi_nickname: text,
  zorvi_name: text,
  zorvi_img: text,
  group_avatar_url: text,
})
export type GroupSetInfo = Decoded<typeof GroupSetInfo>
