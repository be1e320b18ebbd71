import { observable, runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { currentUserId } from '../core/currentUserId'
import { getGameAvatar } from '../model/game/gameEndpoints'
import { storedGameData } from './storedGameData'

const changeCounter = observable.box(0)

/** True if the user has chosen an avatar for games. Observable. */
export function hasUserGameCharacter(): boolean {
  // The stored character isn't observable. Reading the counter makes observers run again after a change.
  changeCounter.get()
  const character = storedGameData.getUserGameCharacter()
  return !!character?.avatar_url && character.userId === currentUserId()
}

export function setUserGameCharacter(avatarUrl: string): void {
  storedGameData.setUserGameCharacter({ userId: currentUserId(), avatar_url: avatarUrl })
  runInAction(() => changeCounter.set(changeCounter.get() + 1))
}

/** Fetches the avatar for games if this phone has none, because the user may have chosen it on another one. */
export async function fetchUserGameCharacterIfMissing(): Promise<void> {
  const userId = currentUserId()
  if (!userId || hasUserGameCharacter()) return
  const { data } = await ask(getGameAvatar, {})
  const avatarUrl = data?.success && data.data?.avatar_url
  if (avatarUrl && userId === currentUserId()) setUserGameCharacter(avatarUrl)
}
