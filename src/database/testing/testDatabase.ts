import { Dexie } from 'dexie'
import { IDBKeyRange, indexedDB } from 'fake-indexeddb'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../DBManager'

// Dexie looks for IndexedDB when it's loaded, which may have been before this file.
Object.assign(Dexie.dependencies, { indexedDB, IDBKeyRange })

/** Opens the database for a test file and registers it, as the app does at startup. */
export async function openTestDatabase(): Promise<DBManager> {
  const manager = locator.put(DBManager, () => new DBManager())
  await manager.initCompleter
  return manager
}
