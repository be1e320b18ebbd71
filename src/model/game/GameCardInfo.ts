import { type Decoded, flag, integer, listOf, recordOf, text } from '../../core/json/Codec'

export const Game = recordOf({
  game_id: text,
  game_name: text,
  game_code: text,
  game_icon: text,
  game_max_member: integer,
  game_min_member: integer,
  game_ready_time: integer,
  game_rules: text,
  game_support_midway_join: flag,
  game_service_source: text,
  game_created_by: text,
  game_is_deleted: flag,
  game_created_at: text,
  game_updated_at: text,
  game_list_image: text,
  game_background_image: text,
  game_setting_image: text,
  game_share_image: text,
  game_active_value: integer,
  game_intro: text,
  game_is_teen_mode: flag,
})
export type Game = Decoded<typeof Game>

export const GameMembersInfo = recordOf({ user_id: text, avatar_url: text, username: text })
export type GameMembersInfo = Decoded<typeof GameMembersInfo>

/** Invites the members of a group into a game that one of them has started. */
export const GameCardInfo = recordOf({
  game: Game,
  game_parent_group_id: text,
  game_sub_group_id: text,
  /** The same group's id in the messaging service. */
  game_sub_agora_group_id: text,
  game_member_count: integer,
  /** 2 when it is over. */
  game_status: integer,
  is_mute: flag,
  game_card_message_id: text,
  owner_user: recordOf({ user_id: text, user_name: text }),
  game_members_info: listOf(GameMembersInfo),
})
export type GameCardInfo = Decoded<typeof GameCardInfo>
