/*
 * Describes a game under the JSON's own snake-case keys, while `Game` maps the same keys to
 * camel-case fields. `game_zorvi` accepts anything here but is text in `Game`.
 */
import { anything, type Decoded, flag, integer, recordOf, strictly, text } from '../../core/json/Codec'

/** The game that a group plays, as the group itself tells it. */
export const GroupExtendGameInfo = strictly(
  recordOf({
    game_id: text,
    game_name: text,
    game_code: text,
    game_icon: text,
    game_intro: text,
    game_max_member: integer,
    game_min_member: integer,
    game_ready_time: integer,
    game_zorvi: anything,
    game_bgm: text,
    game_opening_animation: text,
    game_rules: text,
    game_support_midway_join: flag,
    game_service_source: text,
    game_created_by: text,
    game_is_deleted: flag,
    game_list_image: text,
    game_background_image: text,
    game_setting_image: text,
    game_share_image: text,
    game_active_value: integer,
  }),
)
/**
 * Its fields need mapping before use as a `Game`: `game_id` here is `gameId` there.
 */
export type GroupExtendGameInfo = Decoded<typeof GroupExtendGameInfo>
