/*
 * Writes made-up older messages straight into the app's IndexedDB copy of a group, without sending
 * anything to the backend. The exported function waits for the group on screen and then repeats
 * the in-page writer until it succeeds. The writer clones messages that are already stored, so the
 * group needs at least one. A single transaction covers its reads and writes.
 */
import { expect, type Page } from '@playwright/test'

/** Adds old messages to the device's copy of a group, until it contains `count` messages. */
export async function fillStoredConversation(
  page: Page,
  groupName: string,
  count: number,
  /** Number of the added message that the newest message quotes. 0 for none. */
  quoted = 0,
): Promise<void> {
  await page.getByRole('heading', { name: groupName }).waitFor()
  // The group is stored a moment after it appears.
  await expect(() => page.evaluate(writeMessages, { groupName, count, quoted })).toPass()
}

interface StoredMessage {
  id: string
  groupId: string
  order: number
  time: number
  params: Record<string, string>
}

/** Runs in the page. */
async function writeMessages({
  groupName,
  count,
  quoted,
}: {
  groupName: string
  count: number
  quoted: number
}): Promise<void> {
  // Awaiting just these requests keeps the transaction open. Waiting for anything else between
  // them would let it commit early.
  const resultOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })
  const names = (await indexedDB.databases()).map(({ name = '' }) => name)
  const database = await resultOf(indexedDB.open(names.find((name) => name.startsWith('zorvi-im-'))!))
  const transaction = database.transaction(['conversations', 'messages'], 'readwrite')
  const groups: { id: string; group?: { name: string } }[] = await resultOf(
    transaction.objectStore('conversations').getAll(),
  )
  // A group that is not stored yet makes this throw, and the caller tries again.
  const { id } = groups.find(({ group }) => group?.name === groupName)!
  const messages = transaction.objectStore('messages')
  const existing = ((await resultOf(messages.getAll())) as StoredMessage[]).filter(
    ({ groupId }) => groupId === id,
  )
  existing.sort((one, other) => one.order - other.order)

  const [oldest] = existing as [StoredMessage]
  const words = 'we could take the slow train along the coast and have lunch where it stops for longer'.split(
    ' ',
  )
  // With 5 existing messages and a count of 50, this adds 45. It adds none if there are enough
  // already.
  for (let number = 1; number <= count - existing.length; number++) {
    const template = existing[number % existing.length]!
    const payload = JSON.parse(template.params.app_data ?? template.params.app_customexts!)
    // Gives between 1 and 40 words: number 1 gets 8, number 6 gets 3.
    const content = Array.from(
      { length: 1 + ((number * 7) % 40) },
      (_, index) => words[(number + index) % words.length],
    )
    const id = `past-${groupName}-${number}`
    const params = {
      app_data: JSON.stringify({ ...payload, id, content: `Note ${number}: ${content.join(' ')}` }),
    }
    // Numbers start at 1, so 0 matches no message.
    if (number === quoted) {
      const newest = existing.at(-1)!
      const parent = JSON.parse(params.app_data)
      const app_data = JSON.stringify({ ...payload, content: 'See above', parent })
      messages.put({ ...newest, params: { app_data } })
    }
    messages.put({
      ...template,
      id,
      order: oldest.order - number / count,
      time: oldest.time - number * 60_000,
      params,
    })
  }
  // The writes are not awaited one by one, so this waits until all are committed.
  await new Promise((resolve) => {
    transaction.oncomplete = resolve
  })
  database.close()
}
