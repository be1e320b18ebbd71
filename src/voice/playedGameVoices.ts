import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { ImGroupId } from '../model/group/ids'

const separator = '#game_played_url#'
/** More than a game plays when it's opened, but few enough to save storage. */
const maxVoices = 100
const storageKeyFor = (imGroupId: ImGroupId) => `${imGroupId}${separator}${currentUserId()}`

/** Voices that the user has heard in a game, so that they don't play again when it's reopened. */
export const playedGameVoices = {
  add(imGroupId: ImGroupId, url: string): void {
    const playedUrls = [...playedGameVoices.getUrls(imGroupId), url].slice(-maxVoices)
    locator.find(StorageService).storage.set(storageKeyFor(imGroupId), playedUrls.join(separator))
  },

  getUrls(imGroupId: ImGroupId): string[] {
    const playedUrls = locator.find(StorageService).storage.get(storageKeyFor(imGroupId))
    return playedUrls ? String(playedUrls).split(separator) : []
  },
}
