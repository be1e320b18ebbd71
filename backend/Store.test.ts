import { appendFileSync, mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { Store } from './Store'

test('keeps what was put, through restarts and a write that was cut short', () => {
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
  const first = new Store(path).collection<{ name: string }>('people')
  first.put('1', { name: 'Ana' })
  first.put('2', { name: 'Ben' })
  first.put('1', { name: 'Anna' })
  first.delete('2')
  appendFileSync(path, '["people","3",{"na')

  expect(new Store(path).collection('people').entries()).toEqual([['1', { name: 'Anna' }]])
  expect(readFileSync(path, 'utf8')).toBe('["people","1",{"name":"Anna"}]\n')
})

test('of changes that belong together a crash leaves all or none, and nobody hears of them before', () => {
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
  const store = new Store(path)
  const [money, things] = [store.collection<number>('money'), store.collection('things')]
  money.put('ana', 10)
  const heard: string[] = []
  store.together(() => {
    money.put('ana', 0)
    store.onceWritten(() => heard.push(readFileSync(path, 'utf8')))
    store.together(() => things.put('ana', 'lamp'))
    expect(heard).toEqual([])
  })
  expect(heard).toEqual([readFileSync(path, 'utf8')])

  const state = (written: string) => {
    writeFileSync(path, written)
    const found = new Store(path)
    return [found.collection('money').get('ana'), found.collection('things').get('ana')]
  }
  expect(state(heard[0]!)).toEqual([0, 'lamp'])
  expect(state(heard[0]!.slice(0, -3))).toEqual([10, undefined])
})

test('a record that changes all the time doesn’t fill the disk', () => {
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
  const records = new Store(path).collection('messages')
  const text = 'a'.repeat(1_000_000)
  for (let change = 0; change < 40; change++) records.put('1', { text, change })
  expect(statSync(path).size).toBeLessThan(20_000_000)
  expect(new Store(path).collection('messages').get('1')).toEqual({ text, change: 39 })
})

test('addresses of this machine follow to another port', () => {
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-')), 'state')
  const addresses = (port: number) => [
    `http://localhost:${port}/files/a.jpg`,
    `http://a-b.localhost:${port}/files/b`,
    'http://elsewhere.test:1/files/c',
    'http://localhost:1/api',
  ]
  new Store(path).collection('messages').put('1', { params: JSON.stringify(addresses(1)) })
  expect(new Store(path, 20).collection('messages').get('1')).toEqual({
    params: JSON.stringify(addresses(20)),
  })
})
