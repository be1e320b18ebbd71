import type { Group } from '../groups/Groups'
import type { Game } from './catalog'

/** JSON of a game for the app, in the list of games and in the extension of a game's group. */
export function toGameInfo(game: Game, origin: string, ownGroup?: Group) {
  const imageUrl = `${origin}/files/games/${game.id}.webp`
  return {
    game_id: game.id,
    game_name: game.name,
    game_code: game.id,
    game_icon: imageUrl,
    game_intro: game.intro,
    game_max_member: game.maxPlayers,
    game_min_member: 1,
    game_ready_time: 0,
    game_billing_type: 2,
    game_category: game.category,
    game_zorvi: '',
    game_bgm: `${origin}/files/games/${game.music}`,
    game_opening_animation: '',
    game_rules: '',
    game_support_midway_join: true,
    game_service_source: 'zorvi',
    game_created_by: 'Zorvi',
    game_is_deleted: false,
    game_list_image: imageUrl,
    game_background_image: imageUrl,
    game_setting_image: imageUrl,
    game_share_image: imageUrl,
    game_new_version_list_image: `${origin}/files/games/${game.id}.mp4`,
    game_new_version_list_image_thumbnail: imageUrl,
    game_active_value: game.activePlayers,
    game_is_teen_mode: game.isForAdults ?? false,
    last_game_third_chat_group_id: ownGroup?.imId ?? '',
  }
}

/** The fields that an invitation card contains. */
export function toCardGameInfo(game: ReturnType<typeof toGameInfo>) {
  const {
    game_billing_type,
    game_category,
    game_zorvi,
    game_opening_animation,
    game_new_version_list_image,
    game_new_version_list_image_thumbnail,
    last_game_third_chat_group_id,
    ...card
  } = game
  return card
}
