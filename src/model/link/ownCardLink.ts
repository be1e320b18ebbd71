import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

/** In signs, of which a Thai letter takes nine: a code with more than that is too fine for a camera. */
const longestQuery = 100

/** Leads to a chat with the signed-in user, as a link and as a code. Opened as a link it needs the name for that. */
export function ownCardLink(): string {
  const { username = '' } = locator.find(StorageService).getUserInfoData()
  let name = username.trim()
  // Without its last word, or within the only one.
  while (queryOf(name).length > longestQuery) name = name.replace(/\s+\S*$|.$/su, '')
  const query = name && `?${queryOf(name)}`
  return `${Global.globalBaseUrl}/userinfo/${encodeURIComponent(currentUserId())}${query}`
}

const queryOf = (name: string) => `${new URLSearchParams({ user_name: name })}`
