import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { ImGroupId } from '../model/group/ids'

const separator = '#game_played_url#'
const keyOf = (imGroupId: ImGroupId) => `${imGroupId}${separator}${currentUserId()}`

/** What the user has heard in a game doesn't play again when the game is opened later. */
export const playedVoices = {
  add(imGroupId: ImGroupId, url: string): void {
    const { storage } = locator.find(StorageService)
    const played = storage.get(keyOf(imGroupId))
    storage.set(keyOf(imGroupId), played ? `${played}${separator}${url}` : url)
  },

  /** Whether such a list is stored under this key. */
  isKey: (key: string): boolean => key.includes(separator),

  of(imGroupId: ImGroupId): string[] {
    const played = locator.find(StorageService).storage.get(keyOf(imGroupId))
    return played ? String(played).split(separator) : []
  },
}
