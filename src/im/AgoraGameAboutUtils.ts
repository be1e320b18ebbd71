import { ApiProvider } from '../core/ApiProvider'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { currentUserId } from '../database/currentUserId'

const separator = '#game_played_url#'

const playedKey = (imGroupId: string) => `${imGroupId}${separator}${currentUserId()}`

/** The voices of game groups: what a user has heard once doesn't play again when the group is opened later. */
export const AgoraGameAboutUtils = {
  cacheGroupPlayedUrls(imGroupId: string, url: string): void {
    const { storage } = locator.find(StorageService)
    const played = storage.get(playedKey(imGroupId))
    storage.set(playedKey(imGroupId), played ? `${played}${separator}${url}` : url)
  },

  /** Holds the empty address when there are none. */
  getGroupPlayedUrls(imGroupId: string): string[] {
    return String(locator.find(StorageService).storage.get(playedKey(imGroupId)) ?? '').split(separator)
  },

  /** Has the back end make the user's first game, unless there is one. */
  async createDefaultGame(): Promise<boolean> {
    const { status, body } = await locator.find(ApiProvider).get('/api/group_chat_v2/create_default_game')
    return status === 200 && body !== undefined
  },
}
