import { inAppLogUtil } from '../../core/inAppLogUtil'
import { type Decoded, flag, integer, listOf, object, recordOf, text } from '../../core/json/Codec'
import { Game } from '../game/Game'
import { GameMembersInfo } from '../game/GameCardInfo'
import { imGroupId } from './ids'

/** Values of `group_type`. */
export const GroupType = { ordinary: -1, assistant: 0, persona: 6, game: 10 } as const

/** Data that the back end stores with a group in the messaging service. Read-only for the app. */
export const GroupExtension = recordOf({
  /** One of `GroupType`. Missing for ordinary groups. */
  group_type: integer,
  group_avatar_url: text,
  /** See `PersonaInfo`. */
  persona_info: object,

  // Only in game groups:
  game_info: Game,
  game_is_del: flag,
  /** The game's image. */
  thumbnail: text,
  game_members_info: listOf(GameMembersInfo),
  /** See `gameStateFromStatus`. */
  game_status: integer,
  /** The game's host. */
  owner_user: recordOf({ user_id: text }),
  /** The group from which the game was started. */
  parent_group_id: imGroupId,
  parent_agora_group_id: imGroupId,
  game_background_attachment: text,
  game_bgm_attachment: text,
  /** Created to play with invited friends. Locked until the first one joins. */
  is_game_exp_group: flag,
  is_game_exp_group_unlocked: flag,
  is_new_version: flag,
})
export type GroupExtension = Decoded<typeof GroupExtension>

/** Returns an empty object if the JSON is missing or invalid. */
export function parseGroupExtension(json: string): GroupExtension {
  if (json === '') return {}
  try {
    return GroupExtension.read(JSON.parse(json)) ?? {}
  } catch (error) {
    inAppLogUtil.logError(`Invalid group extension: ${error}`)
    return {}
  }
}
