import { endpoint, optional, repeatableEndpoint } from '../../core/api/endpoint'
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

/** Identifies an account. `auth_type` is "phone" or "email". */
const credential = { registration_credential: text, auth_type: text }
const memberWithRole = recordOf({ ...credential, role_id: text })

export const createGroup = endpoint(
  'POST',
  '/api/group_chat/create_group',
  { source: integer, is_pre_existing_artifact: flag, cardinality: integer, group_name: optional(text) },
  strictly(recordOf({ cooperation_group_id: required(groupId), third_chat_group_id: required(imGroupId) })),
)

export const addGroupMembers = repeatableEndpoint('POST', '/api/group_chat/add_members', {
  group_id: groupId,
  user_infos: listOf(memberWithRole),
})

export const removeGroupMembers = repeatableEndpoint('POST', '/api/group_chat/delete_members', {
  group_id: groupId,
  user_infos: listOf(memberWithRole),
})

/** The app then learns from the messaging service that the user has left. */
export const quitGroup = endpoint('GET', '/api/group_chat/quit_group', { group_id: groupId })

/** The group that an invitation code leads to. */
export const GroupInfoModel = recordOf({
  success: flag,
  group_name: text,
  /** One of `GroupType`. */
  group_type: integer,
  /** "missing" if the group was disbanded. */
  code: text,
  is_in_group: flag,
  third_chat_group_id: imGroupId,
  /** The group from which a game was started. */
  parent_third_chat_group_id: imGroupId,
  parent_group_name: text,
  /** The game is blocked in teen mode. */
  game_is_teen_mode: flag,
})
export type GroupInfoModel = Decoded<typeof GroupInfoModel>

/**
 * `code_type` is "share_code" for groups, "auth_code" for fan groups, and "game_code" for games, or "games_code" if the
 * game's code was scanned.
 */
export const getGroupInfoByShareCode = endpoint(
  'POST',
  '/api/group_chat/get_group_info_by_share_code',
  { code: text, code_type: text },
  GroupInfoModel,
)

const joinResponse = recordOf({ data: recordOf({ third_chat_group_id: imGroupId }) })

export const joinGroupByShareCode = repeatableEndpoint(
  'POST',
  '/api/group_chat/join_group_by_share_code',
  { group_share_code: text },
  joinResponse,
)

export const joinFanGroup = repeatableEndpoint(
  'POST',
  '/api/group_chat/join_fan_group',
  { auth_code: text },
  joinResponse,
)

/** Takes the game's share code or one of the ids of its group. */
export const joinGameGroup = repeatableEndpoint(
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
