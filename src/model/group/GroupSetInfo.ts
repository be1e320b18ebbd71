import { type Decoded, flag, integer, listOf, recordOf, text } from '../../core/json/Codec'
import { groupId, imGroupId } from './ids'

/** What a group is set to. */
export const GroupSetInfo = recordOf({
  third_chat_group_id: imGroupId,
  name: text,
  is_manually_edited: flag,
  is_pre_existing_artifact: flag,
  created_at: text,
  is_deleted: flag,
  bind_user_id: text,
  /** People may find the group and join it. */
  discoverable: flag,
  id: groupId,
  third_audio_group_id: text,
  source: integer,
  cardinality: integer,
  updated_at: text,
  /** 0 the assistant's own group, 10 a game. */
  group_type: integer,
  /** Ends the links that invite into the group. */
  share_code: text,
  hashtags: listOf(recordOf({ id: text, tag: text })),
  /** What the assistant is called here; older answers have it under the other name. */
  zorvi_nickname: text,
  zorvi_name: text,
  zorvi_img: text,
  group_avatar_url: text,
})
export type GroupSetInfo = Decoded<typeof GroupSetInfo>
