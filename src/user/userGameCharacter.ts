import { observable, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { currentUserId } from '../core/currentUserId'
import { getUserProfile } from '../model/game/gameCalls'
import { storedGameSettings } from './storedGameSettings'

const changeCounter = observable.box(0)

/** True if the user has chosen a picture of themselves for games. Observable. */
export function hasUserGameCharacter(): boolean {
  changeCounter.get()
  const character = storedGameSettings.getUserGameCharacter()
  return !!character?.avatar_url && character.userId === currentUserId()
}

export function setUserGameCharacter(avatarUrl: string): void {
  storedGameSettings.setUserGameCharacter({ userId: currentUserId(), avatar_url: avatarUrl })
  runInAction(() => changeCounter.set(changeCounter.get() + 1))
}

/** The user may have chosen a picture on another phone. */
export async function fetchUserGameCharacter(): Promise<void> {
  const userId = currentUserId()
  if (!userId || hasUserGameCharacter()) return
  const { data } = await ask(getUserProfile, {})
  const avatarUrl = data?.success && data.data?.avatar_url
  if (avatarUrl && userId === currentUserId()) setUserGameCharacter(avatarUrl)
}
