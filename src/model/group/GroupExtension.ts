import { inAppLogUtil } from '../../core/inAppLogUtil'
import { type Decoded, flag, integer, listOf, object, recordOf, text } from '../../core/json/Codec'
import { Game } from '../game/Game'
import { GameMembersInfo } from '../game/GameCardInfo'
import { imGroupId } from './ids'

/** The kinds of groups by `group_type`. */
export const GroupType = { ordinary: -1, assistant: 0, persona: 6, game: 10 } as const

/** What the back end keeps with a group in the messaging service. The app only reads it. */
export const GroupExtension = recordOf({
  /** One of `GroupType`; an ordinary group has none. */
  group_type: integer,
  group_avatar_url: text,
  /** Who the assistant speaks as; see `PersonaInfo`. */
  persona_info: object,

  // Of a game group
  game_info: Game,
  game_is_del: flag,
  /** Its picture. */
  thumbnail: text,
  game_members_info: listOf(GameMembersInfo),
  /** 0 not started, 1 in progress, 2 finished. */
  game_status: integer,
  /** The host. */
  owner_user: recordOf({ user_id: text }),
  /** The group from which the game was started. */
  parent_group_id: imGroupId,
  parent_agora_group_id: imGroupId,
  game_background_attachment: text,
  game_bgm_attachment: text,
  /** Somebody is trying the game out. */
  is_game_exp_group: flag,
  is_game_exp_group_unlocked: flag,
  is_new_version: flag,
})
export type GroupExtension = Decoded<typeof GroupExtension>

/** An empty record when there is none or it can't be read. */
export function readGroupExtension(json: string): GroupExtension {
  if (json === '') return {}
  try {
    return GroupExtension.read(JSON.parse(json)) ?? {}
  } catch (error) {
    inAppLogUtil.logError(`A group's data can't be read: ${error}`)
    return {}
  }
}
