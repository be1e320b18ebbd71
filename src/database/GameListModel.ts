/*
 * Converts a game between the back end's JSON and an object with camelCase fields. `fromJson`
 * reads each value with the accessor for its type and hands the result to the constructor, while
 * `toJson` maps the fields back to the same keys. The flag for the moving card is separate from
 * this data: it lives in a MobX box, so that views can react to it. A game that is read and
 * written again can differ from its source, because some missing values are filled in.
 */
import { observable, runInAction } from 'mobx'
import { JsonFields } from '../core/json/JsonFields'
import { unset } from '../core/json/unset'
import { withNulls } from '../core/json/withNulls'

export interface GameBackgroundImageSize {
  width?: number
  height?: number
}

/**
 * Shares its name with the interface. TypeScript keeps types and values apart, so one import
 * brings both.
 */
export const GameBackgroundImageSize = {
  fromJson(json: unknown): GameBackgroundImageSize {
    const fields = new JsonFields(json)
    // Either side can be missing: `{ width: 1080 }` gives a width of 1080 and an undefined height.
    return { width: fields.integer('width'), height: fields.integer('height') }
  },
}

/** A game of the catalogue, as the back end describes it. */
export class GameListModel {
  /**
   * The row id in the phone's database. `fromJson` leaves it alone, as the back end identifies a
   * game by `gameId`.
   */
  id = unset
  gameId?: string
  type?: string
  gameName?: string
  gameCode?: string
  gameIcon?: string
  gameIntro?: string
  gameMaxMember?: number
  gameMinMember?: number
  gameReadyTime?: number
  gameZorvi?: string
  gameBgm?: string
  gameOpeningAnimation?: string
  gameRules?: string
  gameSupportMidwayJoin?: boolean
  gameBillingType?: number
  gameServiceSource?: string
  gameCreatedBy?: string
  gameIsDeleted?: boolean
  gameListImage?: string
  gameBackgroundImage?: string
  gameBackgroundImageSize?: GameBackgroundImageSize
  gameSettingImage?: string
  gameShareImage?: string
  /** The animated picture of the card. */
  gameNewVersionListImage?: string
  /** The still one. */
  gameNewVersionListImageThumbnail?: string
  /**
   * `string & {}` accepts any other category, yet keeps the two known ones as editor suggestions.
   * A plain `string` would absorb them.
   */
  gameCategory?: 'script' | 'persona' | (string & {})
  gameThumbnail?: string
  /** The user's running group of this game, by its id in the messaging service; empty when there is none. */
  gameContinueGroupId?: string
  gameActiveValue?: number
  /** Hidden in teen mode. */
  gameIsTeenMode?: boolean
  /**
   * Private fields aren't own properties, so neither spreading a game nor cloning it into
   * IndexedDB copies this one.
   */
  readonly #isShowGameGifBg = observable.box(false)

  constructor(values: Partial<GameListModel> = {}) {
    // Runs after the field initializers, so given values win over the defaults. A value for
    // `isShowGameGifBg` goes through the setter.
    Object.assign(this, values)
  }

  /** The card moves. Observable, and never stored. */
  get isShowGameGifBg(): boolean {
    return this.#isShowGameGifBg.get()
  }

  set isShowGameGifBg(isShown: boolean) {
    // The action lets callers assign the property anywhere without MobX's warning about changes
    // outside actions.
    runInAction(() => this.#isShowGameGifBg.set(isShown))
  }

  /** One value of a wrong type fails the whole game. */
  static fromJson(json: unknown): GameListModel {
    // A `game_max_member` of 2.5, for example, throws a `TypeError`.
    const fields = new JsonFields(json)
    // Can also be the text 'null', which would otherwise pass for an image address. Both that and
    // a missing value become an empty string below.
    const thumbnail = fields.text('game_new_version_list_image_thumbnail')
    const size = fields.object('game_background_image_size')
    // Two fields don't simply follow their key. The running group comes from
    // `last_game_third_chat_group_id`. Teen mode falls back to `is_teen_mode` only if
    // `game_is_teen_mode` is missing: with `??`, an explicit false stays false.
    return new GameListModel({
      gameId: fields.text('game_id'),
      type: fields.text('type'),
      gameName: fields.text('game_name'),
      gameCode: fields.text('game_code'),
      gameIcon: fields.text('game_icon'),
      gameIntro: fields.text('game_intro'),
      gameMaxMember: fields.integer('game_max_member'),
      gameMinMember: fields.integer('game_min_member'),
      gameReadyTime: fields.integer('game_ready_time'),
      gameZorvi: fields.text('game_zorvi'),
      gameBgm: fields.text('game_bgm'),
      gameOpeningAnimation: fields.text('game_opening_animation'),
      gameRules: fields.text('game_rules'),
      gameSupportMidwayJoin: fields.flag('game_support_midway_join'),
      gameBillingType: fields.integer('game_billing_type'),
      gameServiceSource: fields.text('game_service_source'),
      gameCreatedBy: fields.text('game_created_by'),
      gameIsDeleted: fields.flag('game_is_deleted'),
      gameListImage: fields.text('game_list_image'),
      gameBackgroundImage: fields.text('game_background_image'),
      gameBackgroundImageSize: size && GameBackgroundImageSize.fromJson(size),
      gameSettingImage: fields.text('game_setting_image'),
      gameShareImage: fields.text('game_share_image'),
      gameNewVersionListImage: fields.text('game_new_version_list_image'),
      gameNewVersionListImageThumbnail: thumbnail === undefined || thumbnail === 'null' ? '' : thumbnail,
      gameCategory: fields.text('game_category'),
      gameThumbnail: fields.text('game_thumbnail'),
      gameContinueGroupId: fields.text('last_game_third_chat_group_id') ?? '',
      gameActiveValue: fields.integer('game_active_value'),
      gameIsTeenMode: fields.flag('game_is_teen_mode') ?? fields.flag('is_teen_mode'),
    })
  }

  /**
   * Missing values are written as null, whereas `JSON.stringify` would drop undefined ones
   * together with their keys. Teen mode is written as `game_is_teen_mode`, whichever key it was
   * read from.
   */
  toJson() {
    return withNulls({
      game_id: this.gameId,
      type: this.type,
      game_name: this.gameName,
      game_code: this.gameCode,
      game_icon: this.gameIcon,
      game_intro: this.gameIntro,
      game_max_member: this.gameMaxMember,
      game_min_member: this.gameMinMember,
      game_ready_time: this.gameReadyTime,
      game_billing_type: this.gameBillingType,
      game_thumbnail: this.gameThumbnail,
      game_new_version_list_image: this.gameNewVersionListImage,
      game_category: this.gameCategory,
      game_zorvi: this.gameZorvi,
      game_bgm: this.gameBgm,
      last_game_third_chat_group_id: this.gameContinueGroupId,
      game_opening_animation: this.gameOpeningAnimation,
      game_rules: this.gameRules,
      game_support_midway_join: this.gameSupportMidwayJoin,
      game_new_version_list_image_thumbnail: this.gameNewVersionListImageThumbnail,
      game_service_source: this.gameServiceSource,
      game_created_by: this.gameCreatedBy,
      game_is_deleted: this.gameIsDeleted,
      game_list_image: this.gameListImage,
      game_background_image: this.gameBackgroundImage,
      game_setting_image: this.gameSettingImage,
      game_share_image: this.gameShareImage,
      game_active_value: this.gameActiveValue,
      game_is_teen_mode: this.gameIsTeenMode,
    })
  }

  /** For `JSON.stringify`. */
  toJSON() {
    // `JSON.stringify` looks for a method with exactly this spelling, also on games nested in
    // lists or other objects.
    return this.toJson()
  }
}
