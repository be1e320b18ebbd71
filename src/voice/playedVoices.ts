import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { ImGroupId } from '../model/group/ids'

const separator = '#game_played_url#'
/** A game opens with fewer; more of them would fill the phone, game by game. */
const mostVoices = 100
const keyOf = (imGroupId: ImGroupId) => `${imGroupId}${separator}${currentUserId()}`

/** What the user has heard in a game doesn't play again when the game is opened later. */
export const playedVoices = {
  add(imGroupId: ImGroupId, url: string): void {
    const played = [...playedVoices.of(imGroupId), url].slice(-mostVoices)
    locator.find(StorageService).storage.set(keyOf(imGroupId), played.join(separator))
  },

  of(imGroupId: ImGroupId): string[] {
    const played = locator.find(StorageService).storage.get(keyOf(imGroupId))
    return played ? String(played).split(separator) : []
  },
}
