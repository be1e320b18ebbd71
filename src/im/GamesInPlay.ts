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
    locator.find(StorageService).record(this.key, mapOf(text)),
  )
  /** Whether the catalogue keeps a game from teens by now, by the game's id. What leads to it may be older. */
  private readonly teenModes = observable.map<string, boolean>()

  /** Empty when a new group is to be made. */
  groupOf(gameId: string): ImGroupId {
    return this.groups.get(gameId) ?? ''
  }

  isKeptFromTeens({ gameId = '', gameIsTeenMode = false }: Game): boolean {
    return this.teenModes.get(gameId) ?? gameIsTeenMode
  }

  begin(gameId: string, imGroupId: ImGroupId): void {
    this.change(() => this.groups.set(gameId, imGroupId))
  }

  /** The group is no longer the user's, or its conversation was deleted, and the story with it. */
  end(imGroupId: ImGroupId): void {
    for (const [gameId, group] of this.groups)
      if (group === imGroupId) this.change(() => this.groups.delete(gameId))
  }

  /** The back end knows of the user's other phones, but not of conversations that were deleted. */
  learn(games: readonly Game[]): void {
    const deleted = storedGroups.getDeleteConversation().split(',')
    this.change(() => {
      for (const { gameId = '', gameContinueGroupId: group = '', gameIsTeenMode } of games) {
        if (gameIsTeenMode !== undefined) this.teenModes.set(gameId, gameIsTeenMode)
        if (group && !deleted.includes(group)) this.groups.set(gameId, group)
        else this.groups.delete(gameId)
      }
    })
  }

  private change(act: () => void): void {
    runInAction(act)
    const { storage } = locator.find(StorageService)
    storage.set(this.key, JSON.stringify(Object.fromEntries(this.groups)))
  }
}

export const gamesInPlay = (): GamesInPlay => locator.put(GamesInPlay, () => new GamesInPlay())

session.owns(GamesInPlay)
