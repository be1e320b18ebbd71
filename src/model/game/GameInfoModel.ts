import {
  type Decoded,
  flag,
  integer,
  named,
  number,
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

/** Audio version of a game's introduction. */
export const GameIntroTts = recordOf({
  uri: text,
  duration: number,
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

/** The details of a game. */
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

/** A game that is running in a group, and the user who started it. */
export const GameJoinLogicModel = recordOf({
  /** Shown with a gem if its `gameBillingType` is 0. */
  game: Game,
  game_group_info: recordOf({
    game_member_count: integerOrZero,
    /** See `gameStateFromStatus`. */
    game_status: integerOrZero,
    is_in_game: flagOrFalse,
    is_joinable: flagOrFalse,
    is_mute: flagOrFalse,
    /** Id of the game's group in the messaging service. */
    game_agora_group_id: textOrEmpty,
    game_card_message_id: textOrEmpty,
    game_group_id: textOrEmpty,
    game_id: textOrEmpty,
    owner_user_id: textOrEmpty,
    /** Also an id in the messaging service. */
    parent_group_id: textOrEmpty,
  }),
  owner_user: recordOf({ avatar_url: textOrEmpty, user_id: textOrEmpty, username: textOrEmpty }),
})
export type GameJoinLogicModel = Decoded<typeof GameJoinLogicModel>
