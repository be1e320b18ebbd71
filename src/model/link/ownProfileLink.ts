import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

/** In signs, of which a Thai letter takes nine: a code with more than that is too fine for a camera. */
const maxQueryLength = 100

/** Leads to a chat with the signed-in user, as a link and as a code. Opened as a link it needs the name for that. */
export function ownProfileLink(): string {
  const { username = '' } = locator.find(StorageService).getUserInfoData()
  let name = username.trim()
  // Without its last word, or within the only one.
  while (nameQuery(name).length > maxQueryLength) name = name.replace(/\s+\S*$|.$/su, '')
  const query = name && `?${nameQuery(name)}`
  return `${Global.globalBaseUrl}/userinfo/${encodeURIComponent(currentUserId())}${query}`
}

const nameQuery = (name: string) => `${new URLSearchParams({ user_name: name })}`
