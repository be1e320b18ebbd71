/*
 * Keeps game flags, the home page's games and the chosen character in the phone's storage, found
 * through the service locator on each call. Whether a value belongs to one account or to the whole
 * phone depends on its key: only keys built with currentUserId() change when somebody else signs
 * in. Getters of flags supply a default, the other getters may return undefined.
 */
import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { UserGameCharacterModel } from '../model/game/UserGameCharacterModel'

const stored = () => locator.find(StorageService).storage

/** What the phone remembers for the games. */
export const storedGameSettings = {
  getFirstInnerAiCharacters: (): boolean =>
    stored().flag(`first-inner-ai-characters-${currentUserId()}`) ?? true,

  setInitializedUserGameImage: (): void =>
    stored().set(`initialized_user_game_image_${currentUserId()}`, true),

  // False until the setter has run for this user id, so another account on the phone starts from
  // false again.
  getInitializedUserGameImage: (): boolean =>
    stored().flag(`initialized_user_game_image_${currentUserId()}`) ?? false,

  /** The games of the home page as they were last: it begins with them. */
  setHomeGames: (answer: string): void => stored().set(`home-games-${currentUserId()}`, answer),

  getHomeGames: (): string | undefined => stored().text(`home-games-${currentUserId()}`),

  setGameIsMuted: (isMuted: boolean): void => stored().set('isGameIsMuted', isMuted),

  getGameIsMuted: (): boolean => stored().flag('isGameIsMuted') ?? false,

  setGameBgMusicMuted: (isMuted: boolean): void => stored().set('isGameBgMusicMuted', isMuted),

  getGameBgMusicMuted: (): boolean => stored().flag('isGameBgMusicMuted') ?? false,

  // Stored as JSON under one key, so saving a character overwrites that of any other account.
  setUserGameCharacter: (character: UserGameCharacterModel): void =>
    stored().set('userGameCharacter', JSON.stringify(character)),

  getUserGameCharacter: (): UserGameCharacterModel | undefined =>
    locator.find(StorageService).record('userGameCharacter', UserGameCharacterModel),
}
