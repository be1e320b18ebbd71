import { currentUserId } from '../../core/currentUserId'
import { mapOf, parseJson, text } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

const StoredIds = mapOf(text)
/** Limits the storage, because an entry is only removed when its message turns up and gets recalled. */
const maxStored = 100

const key = () => `withdrawn-${currentUserId()}`
const storage = () => locator.find(StorageService).storage

/**
 * Canceled messages that have to be recalled in case they were sent after all. Maps the messaging service's id to the
 * back end's, which is empty until the message has been received. Persisted.
 */
export const canceledSends = {
  all: (): Map<string, string> =>
    new Map(Object.entries(StoredIds.read(parseJson(storage().getString(key()))) ?? {})),

  set(imMessageId: string, id: string): void {
    const all = [...canceledSends.all().set(imMessageId, id)].slice(-maxStored)
    storage().set(key(), JSON.stringify(Object.fromEntries(all)))
  },

  remove(imMessageId: string): void {
    const all = canceledSends.all()
    if (all.delete(imMessageId)) storage().set(key(), JSON.stringify(Object.fromEntries(all)))
  },
}
