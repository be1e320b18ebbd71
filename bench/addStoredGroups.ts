/*
 * Writes directly to IndexedDB from within the page, using the first stored conversation as the
 * template. Each copy and its messages share one transaction, which completes before the next
 * begins. The page must already have the app's database with at least one conversation.
 */
import type { Page } from '@playwright/test'

/** Adds groups to the app's database in the browser, as copies of a conversation that is stored there. */
export async function addStoredGroups(page: Page, groupCount: number, messageCount: number): Promise<void> {
  await page.evaluate(
    async ([groupCount, messageCount]) => {
      const resultOf = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result)
          request.onerror = () => reject(request.error)
        })
      const { name } = (await indexedDB.databases()).find(({ name }) => name?.startsWith('zorvi-im-'))!
      // Without a version number, this opens the database as it is and triggers no upgrade.
      const database = await resultOf(indexedDB.open(name!))
      const [conversation] = await resultOf(
        database.transaction('conversations').objectStore('conversations').getAll(),
      )
      for (let index = 0; index < groupCount; index++) {
        const transaction = database.transaction(['conversations', 'messages'], 'readwrite')
        const id = `copy-${index}`
        // Makes each group an hour older than the one before, so `copy-2` was last active two
        // hours ago.
        const latest = { ...conversation.latest, groupId: id, time: Date.now() - index * 3_600_000 }
        const copy = { ...conversation, id, latest, latestReceived: latest }
        copy.group = { ...conversation.group, id, name: `Group ${index}`, extension: '' }
        transaction.objectStore('conversations').put(copy)
        for (let order = 1; order <= messageCount; order++) {
          transaction.objectStore('messages').put({ ...latest, id: `${id}-${order}`, order })
        }
        await new Promise((resolve) => {
          transaction.oncomplete = resolve
        })
      }
      database.close()
    },
    [groupCount, messageCount] as const,
  )
}
