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

/** Some answers have "null" for none. */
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
  /** The animated picture of the card. */
  gameNewVersionListImage: named('game_new_version_list_image', text),
  gameCategory: named('game_category', text as Codec<'script' | 'persona' | (string & {})>),
  gameZorvi: named('game_zorvi', text),
  gameBgm: named('game_bgm', text),
  /** The user's running group of this game, by its id in the messaging service; empty when there is none. */
  gameContinueGroupId: named('last_game_third_chat_group_id', withDefault('', text)),
  gameOpeningAnimation: named('game_opening_animation', text),
  gameRules: named('game_rules', text),
  gameSupportMidwayJoin: named('game_support_midway_join', flag),
  /** The still one. */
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
  /** What older answers call `gameIsTeenMode`. */
  isTeenMode: named('is_teen_mode', readOnly(flag)),
}

const gameRecord = recordOf(gameFields)
export type Game = Partial<Decoded<typeof gameRecord>>

/** A game, wherever the back end tells of one: in the catalogue, in its group, or on the card that invites to it. */
export const Game: Codec<Game> = gameRecord
