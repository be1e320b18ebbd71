import { endpoint, optional } from '../../core/api/endpoint'
import { flag, integer, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'
import { GroupUserBean } from '../person/GroupUserBean'
import { GroupSetInfo } from './GroupSetInfo'
import { groupId, imGroupId } from './ids'
import { RoleInfoBean } from './RoleInfoBean'
import { ZorviPersonaModel } from './ZorviPersonaModel'

/** Either of its ids will do. */
export const getGroupInfo = endpoint(
  'POST',
  '/api/group_chat/get_group_info',
  { third_chat_group_id: optional(imGroupId), group_id: optional(groupId) },
  strictly(recordOf({ success: flag, message: text, data: GroupSetInfo })),
)

/** Also the assistant, under the id "0". */
export const getGroupUsers = endpoint(
  'GET',
  '/api/group_chat/group_users',
  { group_id: imGroupId },
  strictly(recordOf({ users: required(listOf(GroupUserBean)), current_user: GroupUserBean })),
)

/** The user's own group with the assistant, made when there is none yet. */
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

/** What the back end calls a group that the messaging service calls so. */
export const getGroupId = endpoint(
  'GET',
  '/api/group_chat/get_zorvi_group_id',
  { third_chat_group_id: imGroupId, third_audio_group_id: optional(text) },
  recordOf({ group_id: groupId }),
)

export const getPersonaOptions = endpoint(
  'POST',
  '/api/group_chat/get_group_persona_options',
  { third_group_id: imGroupId },
  ZorviPersonaModel,
)

/** What a member of a group can be. */
export const getRoles = endpoint(
  'GET',
  '/api/cooperation/roles',
  {},
  recordOf({ group_chat: listOf(RoleInfoBean) }),
)
