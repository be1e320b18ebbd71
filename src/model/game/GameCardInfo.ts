import { type Decoded, flag, integer, listOf, recordOf, text } from '../../core/json/Codec'
import { Game } from './Game'

export const GameMembersInfo = recordOf({ user_id: text, avatar_url: text, username: text })
export type GameMembersInfo = Decoded<typeof GameMembersInfo>

/** A card that invites the members of a group to a game that one of them started. */
export const GameCardInfo = recordOf({
  game: Game,
  game_parent_group_id: text,
  game_sub_group_id: text,
  /** The same group's id in the messaging service. */
  game_sub_agora_group_id: text,
  game_member_count: integer,
  /** See `gameStateFromStatus`. */
  game_status: integer,
  is_mute: flag,
  game_card_message_id: text,
  owner_user: recordOf({ user_id: text, user_name: text }),
  game_members_info: listOf(GameMembersInfo),
})
export type GameCardInfo = Decoded<typeof GameCardInfo>
