import { observable, runInAction } from 'mobx'
import { currentUserId } from '../core/currentUserId'
import { storedGameSettings } from './storedGameSettings'

const changes = observable.box(0)

/** The user has given the games a picture of themselves. Observable. */
export function hasUserGameCharacter(): boolean {
  changes.get()
  const character = storedGameSettings.getUserGameCharacter()
  return !!character?.avatar_url && character.userId === currentUserId()
}

export function setUserGameCharacter(avatarUrl: string): void {
  storedGameSettings.setUserGameCharacter({ userId: currentUserId(), avatar_url: avatarUrl })
  runInAction(() => changes.set(changes.get() + 1))
}
