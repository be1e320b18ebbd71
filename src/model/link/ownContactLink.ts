import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

/** Keeps the QR code coarse enough for cameras. URL-encoded, a Thai letter takes nine characters. */
const maxQueryLength = 100

/**
 * Opens a chat with the signed-in user, both as a link and as a QR code. The app ignores links without a name, but not
 * scanned codes.
 */
export function ownContactLink(): string {
  const { username = '' } = locator.find(StorageService).getUserInfoData()
  let name = username.trim()
  // Drops the last word, or the last character if only one word is left.
  while (nameQuery(name).length > maxQueryLength) name = name.replace(/\s+\S*$|.$/su, '')
  const query = name && `?${nameQuery(name)}`
  return `${Global.globalBaseUrl}/userinfo/${encodeURIComponent(currentUserId())}${query}`
}

const nameQuery = (name: string) => `${new URLSearchParams({ user_name: name })}`
