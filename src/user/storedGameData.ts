/*
 * Reads and writes game values in the storage that the service locator supplies. Keys that end in
 * the current user id keep accounts on one phone apart, while the two mute flags and the game
 * character share one key for all accounts. The storage is looked up again on every call, so no
 * replaced service is held on to.
 */
import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { UserGameCharacterModel } from '../model/game/UserGameCharacterModel'

const getStorage = () => locator.find(StorageService).storage

/** Settings and data of the games on this phone. */
export const storedGameData = {
  // A missing value counts as true. A stored false stays false, because ?? replaces only null and
  // undefined.
  getFirstInnerAiCharacters: (): boolean =>
    getStorage().getBoolean(`first-inner-ai-characters-${currentUserId()}`) ?? true,

  setInitializedUserGameImage: (): void =>
    getStorage().set(`initialized_user_game_image_${currentUserId()}`, true),

  getInitializedUserGameImage: (): boolean =>
    getStorage().getBoolean(`initialized_user_game_image_${currentUserId()}`) ?? false,

  /** The last games on the home page as JSON, to show them at startup. */
  setHomeGames: (json: string): void => getStorage().set(`home-games-${currentUserId()}`, json),

  getHomeGames: (): string | undefined => getStorage().getString(`home-games-${currentUserId()}`),

  setGameIsMuted: (isMuted: boolean): void => getStorage().set('isGameIsMuted', isMuted),

  getGameIsMuted: (): boolean => getStorage().getBoolean('isGameIsMuted') ?? false,

  setGameBgMusicMuted: (isMuted: boolean): void => getStorage().set('isGameBgMusicMuted', isMuted),

  getGameBgMusicMuted: (): boolean => getStorage().getBoolean('isGameBgMusicMuted') ?? false,

  // The key has no user id, so the record of another account may still be here. Readers must
  // compare its userId, as hasUserGameCharacter does.
  setUserGameCharacter: (character: UserGameCharacterModel): void =>
    getStorage().set('userGameCharacter', JSON.stringify(character)),

  getUserGameCharacter: (): UserGameCharacterModel | undefined =>
    locator.find(StorageService).readRecord('userGameCharacter', UserGameCharacterModel),
}
