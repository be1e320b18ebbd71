import { observable, runInAction } from 'mobx'
import { currentUserId } from '../core/currentUserId'
import { mapOf, text } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import type { Game } from '../model/game/Game'
import type { ImGroupId } from '../model/group/ids'
import { storedGroups } from './storedGroups'

/** In which group each game goes on that the user has begun alone. Its card leads there, wherever it is shown. */
export class GamesInPlay {
  private readonly key = `games-in-play-${currentUserId()}`
  /** By the game's id. */
  private readonly groups = observable.map<string, ImGroupId>(
    locator.find(StorageService).readRecord(this.key, mapOf(text)),
  )
  /** Whether the catalogue keeps a game from teens by now, by the game's id. What leads to it may be older. */
  private readonly teenRestrictions = observable.map<string, boolean>()

  /** Empty when a new group is to be made. */
  getGroupId(gameId: string): ImGroupId {
    return this.groups.get(gameId) ?? ''
  }

  isRestrictedForTeens({ gameId = '', gameIsTeenMode = false }: Game): boolean {
    return this.teenRestrictions.get(gameId) ?? gameIsTeenMode
  }

  setGroupId(gameId: string, imGroupId: ImGroupId): void {
    this.updateAndSave(() => this.groups.set(gameId, imGroupId))
  }

  /** The group is no longer the user's, or its conversation was deleted, and the story with it. */
  removeGroup(imGroupId: ImGroupId): void {
    for (const [gameId, group] of this.groups)
      if (group === imGroupId) this.updateAndSave(() => this.groups.delete(gameId))
  }

  /** The back end knows of the user's other phones, but not of conversations that were deleted. */
  updateFromServer(games: readonly Game[]): void {
    const deleted = storedGroups.getDeleteConversation().split(',')
    this.updateAndSave(() => {
      for (const { gameId = '', gameContinueGroupId: group = '', gameIsTeenMode } of games) {
        if (gameIsTeenMode !== undefined) this.teenRestrictions.set(gameId, gameIsTeenMode)
        if (group && !deleted.includes(group)) this.groups.set(gameId, group)
        else this.groups.delete(gameId)
      }
    })
  }

  private updateAndSave(act: () => void): void {
    runInAction(act)
    const { storage } = locator.find(StorageService)
    storage.set(this.key, JSON.stringify(Object.fromEntries(this.groups)))
  }
}

export const gamesInPlay = (): GamesInPlay => locator.put(GamesInPlay, () => new GamesInPlay())

session.removeOnSignOut(GamesInPlay)
