import { currentUserId } from '../../core/currentUserId'
import { mapOf, parseJson, text } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

const StoredIds = mapOf(text)
/** Most never went out, and would be kept for ever. */
const maxStored = 100

const key = () => `withdrawn-${currentUserId()}`
const storage = () => locator.find(StorageService).storage

/**
 * Messages that the user took back before they were known to have gone out: the messaging service's id of each, and the
 * back end's, which is empty until the message has come back from the service. They outlive the app.
 */
export const pendingRecalls = {
  all: (): Map<string, string> =>
    new Map(Object.entries(StoredIds.read(parseJson(storage().getString(key()))) ?? {})),

  set(imMessageId: string, id: string): void {
    const all = [...pendingRecalls.all().set(imMessageId, id)].slice(-maxStored)
    storage().set(key(), JSON.stringify(Object.fromEntries(all)))
  },

  remove(imMessageId: string): void {
    const all = pendingRecalls.all()
    if (all.delete(imMessageId)) storage().set(key(), JSON.stringify(Object.fromEntries(all)))
  },
}
