import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { ImGroupId } from '../model/group/ids'

const separator = '#game_played_url#'
/** A game opens with fewer; more of them would fill the phone, game by game. */
const maxVoices = 100
const storageKeyFor = (imGroupId: ImGroupId) => `${imGroupId}${separator}${currentUserId()}`

/** What the user has heard in a game doesn't play again when the game is opened later. */
export const playedVoices = {
  add(imGroupId: ImGroupId, url: string): void {
    const played = [...playedVoices.getUrls(imGroupId), url].slice(-maxVoices)
    locator.find(StorageService).storage.set(storageKeyFor(imGroupId), played.join(separator))
  },

  getUrls(imGroupId: ImGroupId): string[] {
    const played = locator.find(StorageService).storage.get(storageKeyFor(imGroupId))
    return played ? String(played).split(separator) : []
  },
}
