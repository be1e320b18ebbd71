import { endpoint, idempotentEndpoint, optional } from '../../core/api/endpoint'
import { flag, integer, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'
import { GroupChatFile } from './GroupChatFile'
import { groupId, imGroupId } from './ids'

/** Everybody gets a notice that carries the new name. */
export const renameGroup = idempotentEndpoint('PUT', '/api/group_chat/rename_group/:group_id', {
  group_id: groupId,
  new_name: text,
})

/** The signed-in user's own name in this group. */
export const updateGroupNickname = idempotentEndpoint('POST', '/api/group_chat/update_group_nickname', {
  group_nickname: text,
  group_id: groupId,
  user_id: text,
})

/** 1 mutes the group for the signed-in user, 0 lets it be heard again. */
export const setGroupMuted = idempotentEndpoint('POST', '/api/group_chat/set_group_disturb', {
  group_id: groupId,
  is_disturb: integer,
})

export const getGroupFiles = endpoint(
  'GET',
  '/api/group_chat/group_files',
  { group_id: groupId },
  strictly(recordOf({ files: required(listOf(GroupChatFile)) })),
)

/** `type` is "MBTI", "Zodiac", "Gender" or "Tone", `code` the key of an option. Either id names the group. */
export const setGroupPersonaTrait = idempotentEndpoint('POST', '/api/group_chat/set_persona_to_group', {
  third_group_id: optional(imGroupId),
  group_id: optional(groupId),
  type: text,
  code: text,
})

/** The assistant has no character of its own in this group any more. */
export const deleteGroupPersona = idempotentEndpoint('POST', '/api/group_chat/delete_persona_group', {
  group_id: groupId,
})

/** What the assistant is called and looks like in this group. */
export const updateAssistantProfile = idempotentEndpoint(
  'POST',
  '/api/group_chat/update_zorvi_nickname_and_img',
  { third_chat_group_id: imGroupId, zorvi_nickname: optional(text), img_url: optional(text) },
  recordOf({ success: flag, message: text }),
)
