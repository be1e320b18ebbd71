import { endpoint, idempotentEndpoint, optional } from '../../core/api/endpoint'
import {
  type Decoded,
  flag,
  integer,
  listOf,
  recordOf,
  required,
  strictly,
  text,
} from '../../core/json/Codec'
import { groupId, imGroupId } from './ids'

/** The way back to somebody's account: "phone" or "email", and the number or the address. */
const credential = { registration_credential: text, auth_type: text }
const memberWithRole = recordOf({ ...credential, role_id: text })

export const createGroup = endpoint(
  'POST',
  '/api/group_chat/create_group',
  { source: integer, is_pre_existing_artifact: flag, cardinality: integer, group_name: optional(text) },
  strictly(recordOf({ cooperation_group_id: required(groupId), third_chat_group_id: required(imGroupId) })),
)

export const addMembers = idempotentEndpoint('POST', '/api/group_chat/add_members', {
  group_id: groupId,
  user_infos: listOf(memberWithRole),
})

export const deleteMembers = idempotentEndpoint('POST', '/api/group_chat/delete_members', {
  group_id: groupId,
  user_infos: listOf(memberWithRole),
})

/** The messaging service then tells the phone that the user has left. */
export const quitGroup = endpoint('GET', '/api/group_chat/quit_group', { group_id: groupId })

/** The group behind the code of an invitation. */
export const GroupInfoModel = recordOf({
  success: flag,
  group_name: text,
  /** 10 is a game. */
  group_type: integer,
  /** "missing" for a group that was disbanded. */
  code: text,
  is_in_group: flag,
  third_chat_group_id: imGroupId,
  /** The group from which a game was started. */
  parent_third_chat_group_id: imGroupId,
  parent_group_name: text,
  /** It plays a game that is withheld from teens. */
  game_is_teen_mode: flag,
})
export type GroupInfoModel = Decoded<typeof GroupInfoModel>

/** `code_type` is "share_code", "auth_code" or, for a game, "game_code"; "games_code" when it was scanned. */
export const getGroupInfoByShareCode = endpoint(
  'POST',
  '/api/group_chat/get_group_info_by_share_code',
  { code: text, code_type: text },
  GroupInfoModel,
)

const joinResponse = recordOf({ data: recordOf({ third_chat_group_id: imGroupId }) })

export const joinGroupByShareCode = idempotentEndpoint(
  'POST',
  '/api/group_chat/join_group_by_share_code',
  { group_share_code: text },
  joinResponse,
)

export const joinFanGroup = idempotentEndpoint(
  'POST',
  '/api/group_chat/join_fan_group',
  { auth_code: text },
  joinResponse,
)

/** The game is named by its code, or by the id of its group. */
export const joinGameGroup = idempotentEndpoint(
  'POST',
  '/api/group_chat/join_game_group',
  {
    group_id: optional(groupId),
    agora_group_id: optional(imGroupId),
    user_infos: listOf(recordOf(credential)),
    join_type: optional(text),
    group_share_code: optional(text),
    show_dialog: optional(flag),
  },
  recordOf({ data: recordOf({ parent_group_name: text, parent_agora_group_id: imGroupId }) }),
)
