import {
  type Decoded,
  flag,
  integer,
  named,
  real,
  recordOf,
  required,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'
import { Game, gameFields } from './Game'

const textOrEmpty = withDefault('', text)
const integerOrZero = withDefault(0, integer)
const flagOrFalse = withDefault(false, flag)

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

/** All about one game. */
export const GameInfoModel = recordOf({
  ...gameFields,
  gameBillingType: named('game_billing_type', withDefault(2, integer)),
  gameCreditsRequired: named('game_credits_required', integerOrZero),
  gamePrice: named('game_price', textOrEmpty),
  gameIntroTts: named('game_intro_tts', GameIntroTts),
})
export type GameInfoModel = Decoded<typeof GameInfoModel>

export const GameDataModel = recordOf({
  game_info: GameInfoModel,
  game_group_id: textOrEmpty,
  game_agora_group_id: textOrEmpty,
})
export type GameDataModel = Decoded<typeof GameDataModel>

export const GameDetailsResponse = strictly(recordOf({ success: required(flag), data: GameDataModel }))

/** A game that runs in a group, and who has started it. */
export const GameJoinLogicModel = recordOf({
  /** 0 as `gameBillingType` shows a gem. */
  game: Game,
  game_group_info: recordOf({
    game_member_count: integerOrZero,
    /** 0 not started, 1 in progress, 2 finished. */
    game_status: integerOrZero,
    is_in_game: flagOrFalse,
    is_joinable: flagOrFalse,
    is_mute: flagOrFalse,
    /** The game's group in the messaging service. */
    game_agora_group_id: textOrEmpty,
    game_card_message_id: textOrEmpty,
    game_group_id: textOrEmpty,
    game_id: textOrEmpty,
    owner_user_id: textOrEmpty,
    /** In the messaging service, too. */
    parent_group_id: textOrEmpty,
  }),
  owner_user: recordOf({ avatar_url: textOrEmpty, user_id: textOrEmpty, username: textOrEmpty }),
})
export type GameJoinLogicModel = Decoded<typeof GameJoinLogicModel>
