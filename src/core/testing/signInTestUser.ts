/*
 * Registers a new `StorageService` and stores the given id in its user info, in the form of JSON.
 */
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { locator } from '../ServiceLocator'
import { StorageService } from '../StorageService'

/** An empty id signs the user out. */
export function signInTestUser(id: string): void {
  const storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  storage.setUserInfoData(id && JSON.stringify({ id }))
}
