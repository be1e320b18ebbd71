import { expect, type Page } from '@playwright/test'

/** Gives a group of the signed-in person a long past: from now on the phone holds so many messages of it. */
export async function fillConversation(
  page: Page,
  groupName: string,
  count: number,
  /** The newest message quotes this one of them. */
  quoted = 0,
): Promise<void> {
  await page.getByRole('heading', { name: groupName }).waitFor()
  // What is shown is on the phone a moment later.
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
  const answerTo = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })
  const names = (await indexedDB.databases()).map(({ name = '' }) => name)
  const database = await answerTo(indexedDB.open(names.find((name) => name.startsWith('zorvi-im-'))!))
  const all = database.transaction(['conversations', 'messages'], 'readwrite')
  const groups: { id: string; group?: { name: string } }[] = await answerTo(
    all.objectStore('conversations').getAll(),
  )
  const { id } = groups.find(({ group }) => group?.name === groupName)!
  const messages = all.objectStore('messages')
  const known = ((await answerTo(messages.getAll())) as StoredMessage[]).filter(
    ({ groupId }) => groupId === id,
  )
  known.sort((one, other) => one.order - other.order)

  const [oldest] = known as [StoredMessage]
  const words = 'we could take the slow train along the coast and have lunch where it stops for longer'.split(
    ' ',
  )
  for (let past = 1; past <= count - known.length; past++) {
    const like = known[past % known.length]!
    const payload = JSON.parse(like.params.app_data ?? like.params.app_customexts!)
    const said = Array.from({ length: 1 + ((past * 7) % 40) }, (_, at) => words[(past + at) % words.length])
    const id = `past-${groupName}-${past}`
    const params = {
      app_data: JSON.stringify({ ...payload, id, content: `Note ${past}: ${said.join(' ')}` }),
    }
    if (past === quoted) {
      const newest = known.at(-1)!
      const parent = JSON.parse(params.app_data)
      const app_data = JSON.stringify({ ...payload, content: 'See above', parent })
      messages.put({ ...newest, params: { app_data } })
    }
    messages.put({
      ...like,
      id,
      order: oldest.order - past / count,
      time: oldest.time - past * 60_000,
      params,
    })
  }
  await new Promise((resolve) => {
    all.oncomplete = resolve
  })
  database.close()
}
