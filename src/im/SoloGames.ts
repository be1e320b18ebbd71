import { observable, runInAction } from 'mobx'
import { currentUserId } from '../core/currentUserId'
import { mapOf, text } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import type { Game } from '../model/game/Game'
import type { ImGroupId } from '../model/group/ids'
import { storedChatListState } from './storedChatListState'

/** The user's solo games: the group in which each one can be resumed, and whether it's off limits in teen mode. */
export class SoloGames {
  private readonly key = `games-in-play-${currentUserId()}`
  /** By game id. */
  private readonly groupIds = observable.map<string, ImGroupId>(
    locator.find(StorageService).readRecord(this.key, mapOf(text)),
  )
  /** Latest age restrictions by game id, because a card or link may have been created before the restriction. */
  private readonly teenRestrictions = observable.map<string, boolean>()

  /** The group in which the user is playing this game. Empty if the game needs a new group. */
  getGroupId(gameId: string): ImGroupId {
    return this.groupIds.get(gameId) ?? ''
  }

  isRestrictedForTeens({ gameId = '', gameIsTeenMode = false }: Game): boolean {
    return this.teenRestrictions.get(gameId) ?? gameIsTeenMode
  }

  setGroupId(gameId: string, imGroupId: ImGroupId): void {
    this.updateAndSave(() => this.groupIds.set(gameId, imGroupId))
  }

  /** Call this when the user has left the group or deleted its conversation, which includes the story. */
  forgetGroup(imGroupId: ImGroupId): void {
    for (const [gameId, groupId] of this.groupIds)
      if (groupId === imGroupId) this.updateAndSave(() => this.groupIds.delete(gameId))
  }

  /** Adds games from the user's other devices. Skips deleted conversations, which the back end may still return. */
  updateFromServer(games: readonly Game[]): void {
    const deleted = storedChatListState.getDeleteConversation().split(',')
    this.updateAndSave(() => {
      for (const { gameId = '', gameContinueGroupId: groupId = '', gameIsTeenMode } of games) {
        if (gameIsTeenMode !== undefined) this.teenRestrictions.set(gameId, gameIsTeenMode)
        if (groupId && !deleted.includes(groupId)) this.groupIds.set(gameId, groupId)
        else this.groupIds.delete(gameId)
      }
    })
  }

  private updateAndSave(update: () => void): void {
    runInAction(update)
    const { storage } = locator.find(StorageService)
    storage.set(this.key, JSON.stringify(Object.fromEntries(this.groupIds)))
  }
}

export const soloGames = (): SoloGames => locator.put(SoloGames, () => new SoloGames())

sessionLifecycle.removeOnSignOut(SoloGames)
