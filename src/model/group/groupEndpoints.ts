import { endpoint, optional } from '../../core/api/endpoint'
import { flag, integer, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'
import { GroupUserBean } from '../person/GroupUserBean'
import { GroupSetInfo } from './GroupSetInfo'
import { groupId, imGroupId } from './ids'
import { RoleInfoBean } from './RoleInfoBean'
import { ZorviPersonaModel } from './ZorviPersonaModel'

/** Takes either of the group's ids. */
export const getGroupInfo = endpoint(
  'POST',
  '/api/group_chat/get_group_info',
  { third_chat_group_id: optional(imGroupId), group_id: optional(groupId) },
  strictly(recordOf({ success: flag, message: text, data: GroupSetInfo })),
)

/** Includes the assistant, whose id is "0". */
export const getGroupUsers = endpoint(
  'GET',
  '/api/group_chat/group_users',
  { group_id: imGroupId },
  strictly(recordOf({ users: required(listOf(GroupUserBean)), current_user: GroupUserBean })),
)

/** Returns the user's private chat with the assistant, and creates it first if needed. */
export const createZorviGroup = endpoint(
  'POST',
  '/api/group_chat/create_group_zorvi',
  {
    source: optional(integer),
    is_pre_existing_artifact: optional(flag),
    cardinality: optional(integer),
    group_type: optional(integer),
    group_name: optional(text),
  },
  recordOf({ third_chat_group_id: imGroupId, cooperation_group_id: groupId }),
)

/** Looks up the back end's id of a group by its id in the messaging service. */
export const getGroupId = endpoint(
  'GET',
  '/api/group_chat/get_zorvi_group_id',
  { third_chat_group_id: imGroupId, third_audio_group_id: optional(text) },
  recordOf({ group_id: groupId }),
)

export const getAssistantPersona = endpoint(
  'POST',
  '/api/group_chat/get_group_persona_options',
  { third_group_id: imGroupId },
  ZorviPersonaModel,
)

export const getGroupRoles = endpoint(
  'GET',
  '/api/cooperation/roles',
  {},
  recordOf({ group_chat: listOf(RoleInfoBean) }),
)
