/*
 * Writes the copies straight into the app's IndexedDB from inside the page, without the back end.
 * The first stored conversation is the template, and each copy is stored together with its
 * messages in one transaction.
 */
import type { Page } from '@playwright/test'

/** Copies a conversation that is on the phone until there are so many, each with so many messages. */
export async function fillGroups(page: Page, groups: number, messages: number): Promise<void> {
  await page.evaluate(
    async ([groups, messages]) => {
      const done = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result)
          request.onerror = () => reject(request.error)
        })
      // At least one conversation must already be stored, because everything is copied from it.
      const { name } = (await indexedDB.databases()).find(({ name }) => name?.startsWith('zorvi-im-'))!
      const database = await done(indexedDB.open(name!))
      const [conversation] = await done(
        database.transaction('conversations').objectStore('conversations').getAll(),
      )
      for (let group = 0; group < groups; group++) {
        const transaction = database.transaction(['conversations', 'messages'], 'readwrite')
        const id = `copy-${group}`
        // Each group is an hour older than the one before, so group 3 was last active three hours
        // ago.
        const latest = { ...conversation.latest, groupId: id, time: Date.now() - group * 3_600_000 }
        const copy = { ...conversation, id, latest, latestReceived: latest }
        copy.group = { ...conversation.group, id, name: `Group ${group}`, extension: '' }
        // Ids repeat on a second run, which therefore replaces the copies instead of adding more.
        transaction.objectStore('conversations').put(copy)
        for (let order = 1; order <= messages; order++) {
          transaction.objectStore('messages').put({ ...latest, id: `${id}-${order}`, order })
        }
        // The puts aren't awaited one by one; the complete event covers them all.
        await new Promise((resolve) => {
          transaction.oncomplete = resolve
        })
      }
      database.close()
    },
    [groups, messages] as const,
  )
}
