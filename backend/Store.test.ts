import { appendFileSync, mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { Store } from './Store'

/** So many of the next writes end after half of what they should write. */
const disk = vi.hoisted(() => ({ failures: 0 }))
vi.mock(import('node:fs'), async (original) => {
  const fs = await original()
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
const written = () => readFileSync(path, 'utf8')

test('keeps what was put, through restarts and a write that was cut short', async () => {
  const store = new Store(path)
  const first = store.collection<{ name: string }>('people')
  first.put('1', { name: 'Ana' })
  first.put('2', { name: 'Ben' })
  first.put('1', { name: 'Anna' })
  first.delete('2')
  await store.flushed()
  appendFileSync(path, '["people","3",{"na')

  const next = new Store(path)
  expect(next.collection('people').entries()).toEqual([['1', { name: 'Anna' }]])
  await next.flushed()
  expect(written()).toBe('["people","1",{"name":"Anna"}]\n')
})

test('of changes that belong together a crash leaves all or none, and nobody hears of them before', async () => {
  const store = new Store(path)
  const [money, things] = [store.collection<number>('money'), store.collection('things')]
  money.put('ana', 10)
  const heard: string[] = []
  await store.flushed()
  store.transaction(() => {
    money.put('ana', 0)
    store.afterFlush(() => heard.push(written()))
    store.transaction(() => things.put('ana', 'lamp'))
  })
  expect(heard).toEqual([])
  await store.flushed()
  expect(heard).toEqual([written()])

  const state = async (written: string) => {
    writeFileSync(path, written)
    const found = new Store(path)
    await found.flushed()
    return [found.collection('money').get('ana'), found.collection('things').get('ana')]
  }
  expect(await state(heard[0]!)).toEqual([0, 'lamp'])
  expect(await state(heard[0]!.slice(0, -3))).toEqual([10, undefined])
})

test('whoever fails when told of a change holds up nobody else, and nothing that is written later', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValueOnce()
  const store = new Store(path)
  const people = store.collection('people')
  people.put('1', 'Ana')
  store.afterFlush(() => {
    throw new Error('As it was asked for')
  })
  await store.flushed()
  people.put('2', 'Ben')
  await store.flushed()
  expect(written()).toContain('"Ben"')
  expect(log).toHaveBeenCalledOnce()
})

test('a full disk delays what it can’t take, and takes nothing along', async () => {
  const store = new Store(path)
  const people = store.collection('people')
  await store.flushed()
  vi.spyOn(console, 'error').mockReturnValueOnce()
  disk.failures = 1
  people.put('1', 'Ana')
  const isTold = store.flushed().then(() => written())
  await vi.waitFor(() => expect(store.isWriteFailing).toBe(true))
  expect(written()).toBe('')
  people.put('2', 'Ben')
  expect(await isTold).toBe('["people","1","Ana"]\n["people","2","Ben"]\n')
  expect(store.isWriteFailing).toBe(false)
})

test('a record that changes all the time doesn’t fill the disk', async () => {
  const store = new Store(path)
  const text = 'a'.repeat(1_000_000)
  for (let change = 0; change < 40; change++) {
    store.collection('messages').put('1', { text, change })
    await store.flushed()
  }
  expect(statSync(path).size).toBeLessThan(20_000_000)
  expect(new Store(path).collection('messages').get('1')).toMatchObject({ change: 39 })
})

test('addresses of this machine follow to another port', async () => {
  const addresses = (port: number) => [
    `http://localhost:${port}/files/a.jpg`,
    `http://a-b.localhost:${port}/files/b`,
    'http://elsewhere.test:1/files/c',
    'http://localhost:1/api',
  ]
  const store = new Store(path)
  store.collection('messages').put('1', { params: JSON.stringify(addresses(1)) })
  await store.flushed()
  expect(new Store(path, 20).collection('messages').get('1')).toEqual({
    params: JSON.stringify(addresses(20)),
  })
})
