import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

/** Leads to a chat with the signed-in user, as a link and as a code. Opened as a link it needs the name for that. */
export function ownCardLink(): string {
  const { username } = locator.find(StorageService).getUserInfoData()
  const query = username ? `?${new URLSearchParams({ user_name: username })}` : ''
  return `${Global.globalBaseUrl}/userinfo/${encodeURIComponent(currentUserId())}${query}`
}
