/*
 * Runs CachedFiles with a real SQLite index in memory, while a Map serves as the disk and a
 * stubbed fetch picks its reply by words in the address. Each test gets its own set from start()
 * and compares what was fetched, what is on disk, what the index counts and which addresses were
 * reported as gone. The limit of 1000 bytes lets a single file take a quarter, 250, so replies of
 * 200 bytes are kept and those of 300 aren't. Files are written after they are handed out, so
 * tests wait before they look at the disk.
 */
import sqlite from '@sqlite.org/sqlite-wasm'
import { afterEach, expect, test, vi } from 'vitest'
import { hashUrl } from '../hashUrl'
import type { OpfsFolder } from '../OpfsFolder'
import { CachedFiles } from './CachedFiles'
import { CacheIndex } from './CacheIndex'
import { FileTooLargeError } from './fetchFile'

afterEach(() => vi.unstubAllGlobals())

/** Only the addresses in `full` find the phone so; the index is free for the second file. */
async function start({ full = [] as string[], hasIndex = true } = {}) {
  // The folder sees hashed names, so the addresses must be hashed to match.
  const unwritable = await Promise.all(full.map(hashUrl))
  const disk = new Map<string, File>()
  const folder = {
    read: async (name: string) => disk.get(name),
    write: async (name: string, content: Blob) => {
      if (unwritable.includes(name)) throw new DOMException('no room', 'QuotaExceededError')
      // The type is dropped here, so a file that is read back has none of its own.
      disk.set(name, new File([content], name))
    },
    delete: async (name: string) => void disk.delete(name),
  } as unknown as OpfsFolder
  const index = new CacheIndex(new (await sqlite()).oo1.DB(':memory:'))
  const gone: string[] = []
  const files = new CachedFiles(
    folder,
    async () => {
      // Only the first request can find the index taken; later ones get it.
      const free = hasIndex ? index : undefined
      hasIndex = true
      return free
    },
    (addresses) => gone.push(...addresses),
    1000,
  )
  const fetched: string[] = []
  vi.stubGlobal('fetch', async (address: string) => {
    fetched.push(address)
    if (address.includes('missing')) return new Response('', { status: 404 })
    const type = address.includes('portal') ? 'text/html' : 'image/png'
    const content = 'x'.repeat(address.includes('large') ? 300 : 200)
    const headers = new Headers({ 'content-type': type })
    if (address.includes('said')) headers.set('content-length', String(content.length))
    return new Response(content, { headers })
  })
  // Rejects if a file never reaches the disk, so files that must not be kept are requested through
  // `files.file` instead.
  const load = async (...addresses: string[]) => {
    for (const address of addresses) {
      await files.file(address)
      // It is kept after it was handed out.
      await vi.waitFor(async () => expect([...disk.keys()]).toContain(await hashUrl(address)))
      // The next one is used later.
      await new Promise((resolve) => setTimeout(resolve, 2))
    }
  }
  return { files, index, disk, gone, fetched, load }
}

test('fetches a file once and drops the longest unused ones when there is no more room', async () => {
  const { fetched, gone, index, disk, load } = await start()
  await load('a', 'b', 'c', 'd', 'a')
  expect(fetched).toEqual(['a', 'b', 'c', 'd'])

  // Reading a kept file updates the index only after a timer of 3 seconds, so the test marks it as
  // used directly.
  index.markUsed(['a'], Date.now() + 1000)
  // The sixth file brings the total to 1200. Eviction aims for 900, which leaves four files with
  // 800 bytes; b and c go.
  await load('e', 'f')
  await vi.waitFor(() => expect(gone).toEqual(expect.arrayContaining(['b'])))
  expect(gone).not.toContain('a')
  expect(index.totalBytes).toBeLessThanOrEqual(1000)
  expect(disk.size * 200).toBe(index.totalBytes)
})

test.each<[string, { address?: string; full?: string[]; hasIndex?: boolean }]>([
  ['an error', { address: 'missing' }],
  ['the page of a network that wants a login', { address: 'portal' }],
  ['anything when the phone is full', { full: ['a'] }],
  ['anything while another tab has the index', { hasIndex: false }],
])('does not keep %s', async (_, { address = 'a', ...options }) => {
  const { files, disk, index, load } = await start(options)
  // Only the missing file rejects. The others are handed out although they aren't kept.
  await files.file(address).catch((error) => expect(String(error)).toContain('404'))
  // A full phone makes room, and the next one could be among what goes.
  await files.waitForWrite(address)
  await load('next')
  expect([...disk.keys()]).toEqual([await hashUrl('next')])
  // A limit of 0 removes all rows and returns their addresses, which shows what the index held.
  expect(index.evictTo(0)).not.toContain(address)
})

test('pictures that find the phone full together make room once', async () => {
  const full = ['x', 'y']
  const { files, disk, load } = await start({ full })
  await load('a', 'b', 'c')
  await Promise.all(full.map((address) => files.file(address)))
  // The second failure waits for the deletions of the first, then finds the total within its own
  // limit. Otherwise c could go too.
  await Promise.all(full.map((address) => files.waitForWrite(address)))
  expect([...disk.keys()]).toEqual([await hashUrl('c')])
})

test.each(['large', 'large, as it is said at once'])(
  'a picture that is %s doesn’t come; a file does',
  async (address) => {
    const { files, disk } = await start()
    await expect(files.file(address, { onlyIfCacheable: true })).rejects.toBeInstanceOf(FileTooLargeError)
    // Without `onlyIfCacheable` there is no size limit for the download, but 300 bytes are still
    // too many to keep.
    expect((await files.file(address)).size).toBe(300)
    expect((await files.file('small', { onlyIfCacheable: true })).type).toBe('image/png')
    await vi.waitFor(async () => expect([...disk.keys()]).toEqual([await hashUrl('small')]))
  },
)

test('a film is one also when it comes back from the disk', async () => {
  const { files, load } = await start()
  await load('a.mp4?b')
  // The stub served it as image/png and the disk lost that type, so video/mp4 must come from the
  // address, despite its query.
  expect((await files.file('a.mp4?b')).type).toBe('video/mp4')
})

test('a file that turned out to be no good is fetched anew', async () => {
  const { files, fetched, load } = await start()
  await load('a')
  await files.remove('a')
  await load('a')
  expect(fetched).toEqual(['a', 'a'])
})

test('a renewed file leaves the one that was handed out alone', async () => {
  const { files, disk, load, gone } = await start()
  await load('a')
  await vi.waitFor(() => expect(disk.size).toBe(1))
  const [name] = [...disk.keys()]
  // Eight days exceed the seven after which a kept file is downloaded again in the background.
  const old = new File(['old'], name!, { lastModified: Date.now() - 8 * 24 * 3600 * 1000 })
  disk.set(name!, old)
  const handedOut = await files.file('a')
  await vi.waitFor(() => expect(gone).toEqual(['a']))
  // The Map leaves the old file readable even after it is replaced, so its text alone wouldn't
  // prove that a copy was handed out.
  expect(handedOut).not.toBe(old)
  expect(await handedOut.text()).toBe('old')
  expect(disk.get(name!)!.size).toBe(200)
})
