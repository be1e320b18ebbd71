import { endpoint, optional, repeatableEndpoint } from '../../core/api/endpoint'
import { flag, integer, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'
import { GroupChatFile } from './GroupChatFile'
import { groupId, imGroupId } from './ids'

/** All members get a notice with the new name. */
export const renameGroup = repeatableEndpoint('PUT', '/api/group_chat/rename_group/:group_id', {
  group_id: groupId,
  new_name: text,
})

/** Changes the signed-in user's name in this group. */
export const updateOwnGroupAlias = repeatableEndpoint('POST', '/api/group_chat/update_group_nickname', {
  group_nickname: text,
  group_id: groupId,
  user_id: text,
})

/** 1 mutes the group for the signed-in user, 0 unmutes it. */
export const setGroupMuted = repeatableEndpoint('POST', '/api/group_chat/set_group_disturb', {
  group_id: groupId,
  is_disturb: integer,
})

export const getGroupFiles = endpoint(
  'GET',
  '/api/group_chat/group_files',
  { group_id: groupId },
  strictly(recordOf({ files: required(listOf(GroupChatFile)) })),
)

/** `type` is "MBTI", "Zodiac", "Gender" or "Tone", `code` the key of an option. Takes either of the group's ids. */
export const setAssistantPersonaTrait = repeatableEndpoint('POST', '/api/group_chat/set_persona_to_group', {
  third_group_id: optional(imGroupId),
  group_id: optional(groupId),
  type: text,
  code: text,
})

/** Resets the assistant's personality in this group. */
export const resetAssistantPersona = repeatableEndpoint('POST', '/api/group_chat/delete_persona_group', {
  group_id: groupId,
})

/** Changes the assistant's name and avatar in this group. */
export const updateAssistantProfile = repeatableEndpoint(
  'POST',
  '/api/group_chat/update_zorvi_nickname_and_img',
  { third_chat_group_id: imGroupId, zorvi_nickname: optional(text), img_url: optional(text) },
  recordOf({ success: flag, message: text }),
)
