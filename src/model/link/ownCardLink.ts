import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

/** In characters: a code with more than that is too fine for a camera, and at some length there is none. */
const longestName = 24

/** Leads to a chat with the signed-in user, as a link and as a code. Opened as a link it needs the name for that. */
export function ownCardLink(): string {
  const { username = '' } = locator.find(StorageService).getUserInfoData()
  const user_name = [...username].slice(0, longestName).join('')
  const query = user_name && `?${new URLSearchParams({ user_name })}`
  return `${Global.globalBaseUrl}/userinfo/${encodeURIComponent(currentUserId())}${query}`
}
