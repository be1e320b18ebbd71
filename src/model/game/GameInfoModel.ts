import {
  type Decoded,
  flag,
  integer,
  real,
  recordOf,
  required,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'

const words = withDefault('', text)
const count = withDefault(0, integer)
const no = withDefault(false, flag)

/** The introduction of a game, read aloud. */
export const GameIntroTts = recordOf({
  uri: text,
  duration: real,
  sample_rate: integer,
  bitrate: integer,
  format: text,
  trace_id: text,
  request_id: text,
  run_id: text,
  task_id: text,
  params: recordOf({ type: text, scene: text, context: recordOf({ text, voice_id: text }) }),
  type: text,
})

const details = {
  game_id: words,
  game_name: words,
  game_code: words,
  game_icon: text,
  game_intro: words,
  game_max_member: count,
  game_min_member: count,
  game_ready_time: count,
  /** 0 shows a gem. */
  game_billing_type: withDefault(2, integer),
  game_credits_required: count,
  game_zorvi: words,
  game_price: words,
  game_bgm: text,
  game_opening_animation: text,
  game_rules: words,
  game_support_midway_join: no,
  game_service_source: words,
  game_created_by: words,
  game_is_deleted: no,
  game_list_image: text,
  game_background_image: text,
  game_setting_image: text,
  game_share_image: text,
}

/** All about one game. */
export const GameInfoModel = recordOf({ ...details, game_active_value: count, game_intro_tts: GameIntroTts })
export type GameInfoModel = Decoded<typeof GameInfoModel>

export const GameDataModel = recordOf({
  game_info: GameInfoModel,
  game_group_id: words,
  game_agora_group_id: words,
})
export type GameDataModel = Decoded<typeof GameDataModel>

export const GameDetailsResponse = strictly(recordOf({ success: required(flag), data: GameDataModel }))

/** A game that runs in a group, and who has started it. */
export const RunningGame = recordOf({
  game: recordOf({
    ...details,
    game_is_teen_mode: no,
    game_end_media_type: text,
    game_background_image_size: recordOf({ width: integer, height: integer }),
  }),
  game_group_info: recordOf({
    game_member_count: count,
    /** 0 not started, 1 in progress, 2 finished. */
    game_status: count,
    is_in_game: no,
    is_joinable: no,
    is_mute: no,
    /** The game's group in the messaging service. */
    game_agora_group_id: words,
    game_card_message_id: words,
    game_group_id: words,
    game_id: words,
    owner_user_id: words,
    /** In the messaging service, too. */
    parent_group_id: words,
  }),
  owner_user: recordOf({ avatar_url: words, user_id: words, username: words }),
})
export type RunningGame = Decoded<typeof RunningGame>
