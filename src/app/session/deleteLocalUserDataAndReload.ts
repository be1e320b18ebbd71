import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { appDatabaseName } from '../../database/appDatabaseName'
import { fileCache } from '../../platform/files/FileCache'

/** Each user who has signed in on this device has their own message database. Its name ends with the user's id. */
const messageDatabasePrefix = 'zorvi-im-zorvi_user_'
const deleteDatabaseTimeout = 2000
const maxDeleteAttempts = 20
const deleteRetryDelay = 100

/**
 * Removes the messages, groups, images, drafts and settings of a deleted account from this device, and keeps the
 * messages and settings of other users. Then reloads the app to clear the memory as well.
 */
export async function deleteLocalUserDataAndReload(userId: string): Promise<void> {
  fileCache.close()
  const databases = await indexedDB.databases().catch((): IDBDatabaseInfo[] => [])
  const otherUserIds = databases
    .filter(({ name }) => name?.startsWith(messageDatabasePrefix))
    .map(({ name }) => name!.slice(messageDatabasePrefix.length))
  await Promise.allSettled([
    ...[appDatabaseName(), messageDatabasePrefix + userId].map(deleteDatabase),
    deleteAllFiles(),
    caches.delete('zorvi-notifications'),
  ])
  const belongsToOtherUser = (key: string) =>
    !key.includes(userId) && otherUserIds.some((id) => key.includes(id))
  locator.find(StorageService).clearAccountData(belongsToOtherUser)
  location.reload()
}

/**
 * Open connections close on `versionchange`. If one blocks the deletion, don't wait: the browser deletes the database
 * when that tab closes. While a frozen tab blocks it, there is no `blocked` event, hence the timeout.
 */
function deleteDatabase(name: string): Promise<void> {
  return new Promise((resolve) => {
    const request = indexedDB.deleteDatabase(name)
    request.onsuccess = request.onerror = request.onblocked = () => resolve()
    setTimeout(resolve, deleteDatabaseTimeout)
  })
}

async function deleteAllFiles(): Promise<void> {
  const root = await navigator.storage.getDirectory()
  for await (const name of root.keys()) await deleteEntryWithRetry(root, name)
}

/** Retries, because a worker that was stopped while writing may keep its file locked for a moment. */
async function deleteEntryWithRetry(root: FileSystemDirectoryHandle, name: string): Promise<void> {
  for (let attempt = 0; attempt < maxDeleteAttempts; attempt++) {
    const isGone = await root.removeEntry(name, { recursive: true }).then(
      () => true,
      (error) => error.name === 'NotFoundError',
    )
    if (isGone) return
    await new Promise((resolve) => setTimeout(resolve, deleteRetryDelay))
  }
}
