import {
  type Codec,
  type Decoded,
  flag,
  integer,
  named,
  readOnly,
  recordOf,
  text,
  withDefault,
} from '../../core/json/Codec'

/** Some responses contain the string "null" if there is no image. */
const imageUrlOrEmpty = {
  ...withDefault('', text),
  read: (value: unknown) => (value === 'null' ? '' : (text.read(value) ?? '')),
}

export const gameFields = {
  gameId: named('game_id', text),
  type: text,
  gameName: named('game_name', text),
  gameCode: named('game_code', text),
  gameIcon: named('game_icon', text),
  gameIntro: named('game_intro', text),
  gameMaxMember: named('game_max_member', integer),
  gameMinMember: named('game_min_member', integer),
  gameReadyTime: named('game_ready_time', integer),
  gameBillingType: named('game_billing_type', integer),
  gameThumbnail: named('game_thumbnail', text),
  /** Video or animated image for the game's card. */
  gameNewVersionListImage: named('game_new_version_list_image', text),
  gameCategory: named('game_category', text as Codec<'script' | 'persona' | (string & {})>),
  gameZorvi: named('game_zorvi', text),
  gameBgm: named('game_bgm', text),
  /** Id of the group in which the user is playing this game, in the messaging service. Empty if there is none. */
  gameContinueGroupId: named('last_game_third_chat_group_id', withDefault('', text)),
  gameOpeningAnimation: named('game_opening_animation', text),
  gameRules: named('game_rules', text),
  gameSupportMidwayJoin: named('game_support_midway_join', flag),
  /** Static image for the game's card. */
  gameNewVersionListImageThumbnail: named('game_new_version_list_image_thumbnail', imageUrlOrEmpty),
  gameServiceSource: named('game_service_source', text),
  gameCreatedBy: named('game_created_by', text),
  gameIsDeleted: named('game_is_deleted', flag),
  gameListImage: named('game_list_image', text),
  gameBackgroundImage: named('game_background_image', text),
  gameSettingImage: named('game_setting_image', text),
  gameShareImage: named('game_share_image', text),
  gameActiveValue: named('game_active_value', integer),
  /** Hidden in teen mode. */
  gameIsTeenMode: named('game_is_teen_mode', flag),
  gameBackgroundImageSize: named(
    'game_background_image_size',
    readOnly(recordOf({ width: integer, height: integer })),
  ),
  /** Name of `gameIsTeenMode` in older responses. */
  isTeenMode: named('is_teen_mode', readOnly(flag)),
}

const gameRecord = recordOf(gameFields)
export type Game = Partial<Decoded<typeof gameRecord>>

/** A game as described in the catalog, in the data of its group, and in invitation cards. */
export const Game: Codec<Game> = gameRecord
