import { Dexie } from 'dexie'
import { IDBKeyRange, indexedDB } from 'fake-indexeddb'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../DBManager'

// The library looks for the browser's database when it is loaded, which may have been before this file.
Object.assign(Dexie.dependencies, { indexedDB, IDBKeyRange })

/** An open database for a test file, as start-up registers it. */
export async function openTestDatabase(): Promise<DBManager> {
  const manager = locator.put(DBManager, () => new DBManager())
  await manager.initCompleter
  return manager
}
