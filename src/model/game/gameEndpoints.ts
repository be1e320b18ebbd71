import { endpoint, Outcome, optional, repeatableEndpoint } from '../../core/api/endpoint'
import {
  anything,
  type Decoded,
  flag,
  integer,
  listOf,
  recordOf,
  required,
  strictly,
  text,
  withDefault,
} from '../../core/json/Codec'
import { imGroupId } from '../group/ids'
import { GameDetailsResponse, GameJoinLogicModel } from './GameInfoModel'
import { GameListModel } from './GameListModel'

const games = listOf(GameListModel.codec)

/** Creates a first game for the user if there isn't one yet. */
export const createDefaultGame = endpoint('GET', '/api/group_chat_v2/create_default_game', {}, Outcome)

/** The tabs of the catalog, "persona" and "script", in display order. */
export const GameTopicModel = strictly(
  recordOf({
    success: flag,
    message: text,
    config: listOf(recordOf({ topic: withDefault('', text), selected: withDefault(false, flag) })),
  }),
)

export const getGameCategories = endpoint('GET', '/api/group_chat/get_game_topic_config', {}, GameTopicModel)

/**
 * The games on the home page, which users swipe through in two screens. Lists 1 and 2 are the first screen, with one or
 * two rows. List 3 is the second.
 */
export const GamesHomeModel = strictly(
  recordOf({
    success: flag,
    message: text,
    data_type_1: withDefault([], games),
    data_type_2: withDefault([], games),
    data_type_3: withDefault([], games),
  }),
)

export const getHomePageGames = endpoint(
  'GET',
  '/api/group_chat/get_game_list_by_show_type',
  {},
  GamesHomeModel,
)

/** One page of the catalog. The first page is 1. */
export const GameResponse = strictly(
  recordOf({
    success: required(flag),
    data: required(games),
    pagination: recordOf({ total: integer, page: integer, page_size: integer, total_pages: integer }),
  }),
)

export const getCatalogPage = endpoint(
  'GET',
  '/api/group_chat/get_game_list',
  { page: integer, page_size: integer, game_category: text },
  GameResponse,
)

export const getGameInfo = endpoint(
  'GET',
  '/api/group_chat/get_game_info',
  { game_id: text },
  GameDetailsResponse,
)

/** The group of a game that was just created, or the reason why it wasn't. */
export const GameModel = strictly(
  recordOf({
    cooperation_game_group_id: withDefault('', text),
    /** The group's id in the messaging service. */
    third_chat_group_id: withDefault<string>('', imGroupId),
    game_group_share_code: withDefault('', text),
    /** "play_now" on success. "insufficient_grade" if the plan is too low, "insufficient_points" without credits. */
    payment_type: withDefault('', text),
  }),
)
export type GameModel = Decoded<typeof GameModel>

/** Has a long timeout, because the story is generated first. */
export const createGameGroup = endpoint(
  'POST',
  '/api/group_chat/create_game_group',
  {
    /** 2, or the string "2" for a game that friends will be invited to. */
    source: anything,
    is_pre_existing_artifact: flag,
    cardinality: integer,
    group_type: optional(integer),
    game_id: text,
    /** The group in which the game is announced. */
    parent_agora_group_id: optional(imGroupId),
    game_experience: optional(flag),
    is_user_profile: optional(flag),
  },
  GameModel,
  { timeout: 100_000 },
)

/**
 * `success` is true if the game is already running in the group. The user can't start it then, as `message` explains.
 */
export const checkUserGameGroup = endpoint(
  'POST',
  '/api/group_chat/check_user_game_group',
  { game_id: text, parent_agora_group_id: imGroupId },
  Outcome,
)

/** Suggested replies to a message. */
export const GameHelpMeReplyModel = strictly(
  recordOf({ success: flag, message: text, data: recordOf({ replies: listOf(text) }) }),
)

export const getReplySuggestions = endpoint(
  'POST',
  '/api/group_chat_v2/help_me_to_answer',
  { third_message_id: text, game_id: text, third_chat_group_id: imGroupId },
  GameHelpMeReplyModel,
)

export const leaveGameGroup = repeatableEndpoint(
  'POST',
  '/api/group_chat/quit_single_game_group',
  { third_chat_group_id: imGroupId },
  Outcome,
)

/** The games that are running in a group. */
export const getRunningGames = endpoint(
  'POST',
  '/api/group_chat/get_group_game_info',
  { agora_group_id: imGroupId },
  strictly(recordOf({ data: required(listOf(GameJoinLogicModel)) })),
)

/** The user's avatar in games. Empty if there is none. */
export const getGameAvatar = endpoint(
  'GET',
  '/api/group_chat/get_user_profile',
  {},
  recordOf({ success: flag, data: recordOf({ avatar_url: text, is_default_avatar: flag }) }),
)

export const updateGameAvatar = repeatableEndpoint('POST', '/api/group_chat/create_user_profile', {
  /** "custom" or "default". */
  profile_type: optional(text),
  profile_url: optional(text),
})
