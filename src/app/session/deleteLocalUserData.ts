import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { databaseName } from '../../database/databaseName'
import { fileCache } from '../../platform/files/FileCache'

/** Each who has signed in on this phone has a database of messages, by their id. */
const messageDatabasePrefix = 'zorvi-im-zorvi_user_'

/**
 * For an account that is deleted: its messages, groups, pictures, drafts and settings leave this phone. What others have
 * written here stays. The app starts anew after it, so that nothing is left in memory either.
 */
export async function deleteLocalUserData(userId: string): Promise<void> {
  fileCache.close()
  const names = await indexedDB.databases().catch((): IDBDatabaseInfo[] => [])
  const others = names
    .filter(({ name }) => name?.startsWith(messageDatabasePrefix))
    .map(({ name }) => name!.slice(messageDatabasePrefix.length))
  await Promise.allSettled([
    ...[databaseName(), messageDatabasePrefix + userId].map(deleteDatabase),
    deleteAllFiles(),
    caches.delete('zorvi-notifications'),
  ])
  const isOthers = (key: string) => !key.includes(userId) && others.some((id) => key.includes(id))
  locator.find(StorageService).clearAccountData(isOthers)
  location.reload()
}

/** Open connections close when they hear of it. One that doesn't is no reason to wait: it goes with its tab. */
function deleteDatabase(name: string): Promise<void> {
  return new Promise((resolve) => {
    const deleting = indexedDB.deleteDatabase(name)
    deleting.onsuccess = deleting.onerror = deleting.onblocked = () => resolve()
  })
}

async function deleteAllFiles(): Promise<void> {
  const root = await navigator.storage.getDirectory()
  for await (const name of root.keys()) await deleteEntryWithRetry(root, name)
}

/** Whoever has just been stopped in the middle of writing may hold a file for a moment yet. */
async function deleteEntryWithRetry(root: FileSystemDirectoryHandle, name: string): Promise<void> {
  for (let tries = 0; tries < 20; tries++) {
    const isGone = await root.removeEntry(name, { recursive: true }).then(
      () => true,
      (error) => error.name === 'NotFoundError',
    )
    if (isGone) return
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
}
