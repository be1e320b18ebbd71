/*
 * Tests the store together with its journal on real files in temporary folders. A restart is
 * imitated by opening a second `Store` on the same path, and a crash by cutting off or rewriting
 * the file in between. Writes happen in the background, so the tests await `flushed` before they
 * look at the file or reopen it.
 */
import { appendFileSync, mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { Store } from './Store'

/** Number of upcoming writes that fail after half of their bytes. */
const disk = vi.hoisted(() => ({ failures: 0 }))
vi.mock(import('node:fs'), async (importOriginal) => {
  const fs = await importOriginal()
  // Takes a callback like the original, because the journal promisifies it. Leaving half of the
  // bytes behind shows whether the journal removes a partial line. Snapshots are written by other
  // functions and never fail here.
  const appendFile = (file: number, bytes: Buffer, done: (error: Error | null) => void) => {
    if (disk.failures === 0) return fs.appendFile(file, bytes, done)
    disk.failures--
    fs.appendFileSync(file, bytes.subarray(0, bytes.length / 2))
    done(new Error('ENOSPC'))
  }
  return { ...fs, appendFile: appendFile as typeof fs.appendFile }
})

let path: string
beforeEach(() => {
  path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
})
const fileContent = () => readFileSync(path, 'utf8')

test('restores all records after a restart, except for a line that was cut off', async () => {
  const store = new Store(path)
  const people = store.collection<{ name: string }>('people')
  people.put('1', { name: 'Ana' })
  people.put('2', { name: 'Ben' })
  people.put('1', { name: 'Anna' })
  people.delete('2')
  await store.flushed()
  appendFileSync(path, '["people","3",{"na')

  const reopened = new Store(path)
  expect(reopened.collection('people').entries()).toEqual([['1', { name: 'Anna' }]])
  await reopened.flushed()
  // Opening the store also compacts the file, so the overwritten, deleted and incomplete lines are
  // gone.
  expect(fileContent()).toBe('["people","1",{"name":"Anna"}]\n')
})

test('a transaction is atomic after a crash, and its callbacks run once it is on disk', async () => {
  const store = new Store(path)
  const [money, inventory] = [store.collection<number>('money'), store.collection('things')]
  money.put('ana', 10)
  const contentsAtCallback: string[] = []
  await store.flushed()
  store.transaction(() => {
    money.put('ana', 0)
    store.afterFlush(() => contentsAtCallback.push(fileContent()))
    // The inner transaction joins the outer one, so both changes end up in a single line.
    store.transaction(() => inventory.put('ana', 'lamp'))
  })
  expect(contentsAtCallback).toEqual([])
  await store.flushed()
  expect(contentsAtCallback).toEqual([fileContent()])

  const restoreFrom = async (content: string) => {
    writeFileSync(path, content)
    const restored = new Store(path)
    await restored.flushed()
    return [restored.collection('money').get('ana'), restored.collection('things').get('ana')]
  }
  expect(await restoreFrom(contentsAtCallback[0]!)).toEqual([0, 'lamp'])
  // Without its last three characters, the line of the transaction isn't valid JSON and is skipped
  // as a whole. The 10 comes from the line before it.
  expect(await restoreFrom(contentsAtCallback[0]!.slice(0, -3))).toEqual([10, undefined])
})

test('logs an error in a callback and keeps writing', async () => {
  const errorLog = vi.spyOn(console, 'error').mockReturnValueOnce()
  const store = new Store(path)
  const people = store.collection('people')
  people.put('1', 'Ana')
  store.afterFlush(() => {
    throw new Error('Expected by the test')
  })
  // This callback is queued behind the failing one, so it would never resolve if the error stopped
  // the queue.
  await store.flushed()
  people.put('2', 'Ben')
  await store.flushed()
  expect(fileContent()).toContain('"Ben"')
  expect(errorLog).toHaveBeenCalledOnce()
})

test('retries a write that failed on a full disk, without losing or corrupting data', async () => {
  const store = new Store(path)
  const people = store.collection('people')
  // Waits for the compaction at startup. Otherwise the first record could be saved with the
  // snapshot, without the append that is meant to fail.
  await store.flushed()
  vi.spyOn(console, 'error').mockReturnValueOnce()
  disk.failures = 1
  people.put('1', 'Ana')
  const contentAfterFlush = store.flushed().then(() => fileContent())
  await vi.waitFor(() => expect(store.isWriteFailing).toBe(true))
  // The journal has cut the file back to its last synced size, which is 0 here.
  expect(fileContent()).toBe('')
  // Arrives during the pause before the retry, which then writes both lines in their original
  // order.
  people.put('2', 'Ben')
  expect(await contentAfterFlush).toBe('["people","1","Ana"]\n["people","2","Ben"]\n')
  expect(store.isWriteFailing).toBe(false)
})

test('compacts the file when a record changes often', async () => {
  const store = new Store(path)
  const text = 'a'.repeat(1_000_000)
  for (let change = 0; change < 40; change++) {
    store.collection('messages').put('1', { text, change })
    // Without this, all changes would share one write and the file would never grow. The first
    // snapshot takes about 1 MB and the next is due after 16 MB more, so the file stays near 17 MB
    // at most.
    await store.flushed()
  }
  expect(statSync(path).size).toBeLessThan(20_000_000)
  expect(new Store(path).collection('messages').get('1')).toMatchObject({ change: 39 })
})

test('updates stored URLs of files when the back end moves to another origin, and no others', async () => {
  const urls = (origin: string, siteOrigin = origin) => [
    `${origin}/files/a.jpg`,
    `${siteOrigin}/files/b`,
    'https://elsewhere.test/files/c',
    'http://localhost:1/api',
  ]
  const store = new Store(path, 'http://localhost:1')
  store.collection('messages').put('1', {
    params: JSON.stringify(urls('http://localhost:1', 'http://a-b.localhost:1')),
  })
  await store.flushed()
  const urlsAfterMoveTo = async (origin: string) => {
    const store = new Store(path, origin)
    // The rewritten URLs and the new origin must be on disk before the next store opens the file,
    // since that origin is what it replaces.
    await store.flushed()
    return JSON.parse(store.collection<{ params: string }>('messages').get('1')!.params)
  }
  // Between localhost origins, the subdomain is kept and only the port changes.
  expect(await urlsAfterMoveTo('http://localhost:2')).toEqual(
    urls('http://localhost:2', 'http://a-b.localhost:2'),
  )
  // Each move starts from the result of the previous one. The first drops the subdomain, so from
  // then on both file URLs share one origin, even back on localhost.
  for (const origin of ['https://one.zorvi.test', 'https://two.zorvi.test:8443', 'http://localhost:2'])
    expect(await urlsAfterMoveTo(origin)).toEqual(urls(origin))
})
