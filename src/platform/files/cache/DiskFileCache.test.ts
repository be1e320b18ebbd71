/*
 * Runs the disk cache against a fake folder in memory, a stubbed `fetch` and a real SQLite index,
 * so that downloads, writes and evictions can be observed. `createCache` builds a separate set of
 * these for a test, and its `disk`, `fetched` and `invalidated` record what the cache did. Files
 * are returned before they are written, so the tests wait for the disk, a pending write or an
 * invalidation before they check the result.
 */
import sqlite from '@sqlite.org/sqlite-wasm'
import { afterEach, expect, test, vi } from 'vitest'
import { fileNameForUrl } from '../fileNameForUrl'
import type { OpfsFolder } from '../OpfsFolder'
import { CacheIndex } from './CacheIndex'
import { DiskFileCache } from './DiskFileCache'
import { FileTooLargeError } from './fetchBlob'

afterEach(() => vi.unstubAllGlobals())

/**
 * Creates a cache for 1000 bytes, and fake downloads of 200 bytes each. Files with "large" in their URL have 300 bytes,
 * too many for this cache. The disk is full for the URLs in `full`. With `hasIndex: false`, another tab holds the index
 * at first, and releases it before the second file.
 */
async function createCache({ full = [] as string[], hasIndex = true } = {}) {
  const unwritable = await Promise.all(full.map(fileNameForUrl))
  const disk = new Map<string, File>()
  const folder = {
    read: async (name: string) => disk.get(name),
    write: async (name: string, content: Blob) => {
      if (unwritable.includes(name)) throw new DOMException('no room', 'QuotaExceededError')
      disk.set(name, new File([content], name))
    },
    delete: async (name: string) => void disk.delete(name),
  } as unknown as OpfsFolder
  const index = new CacheIndex(new (await sqlite()).oo1.DB(':memory:'))
  const invalidated: string[] = []
  // One file may take a quarter of the cache, 1000 / 4 = 250 bytes, so 200 bytes fit and 300
  // don't.
  const files = new DiskFileCache(
    folder,
    async () => {
      const openedIndex = hasIndex ? index : undefined
      hasIndex = true
      return openedIndex
    },
    (urls) => invalidated.push(...urls),
    1000,
  )
  const fetched: string[] = []
  let imageType = 'image/png'
  vi.stubGlobal('fetch', async (url: string) => {
    fetched.push(url)
    if (url.includes('missing')) return new Response('', { status: 404 })
    const type = url.includes('portal') ? 'text/html' : imageType
    const content = 'x'.repeat(url.includes('large') ? 300 : 200)
    const headers = new Headers({ 'content-type': type })
    // With this header, a file that is too large is refused before its body is read. Without it,
    // the received bytes are counted.
    if (url.includes('Content-Length')) headers.set('content-length', String(content.length))
    return new Response(content, { headers })
  })
  // Only for URLs that end up on disk under their plain name. For an uncached file or an SVG
  // image, the wait would time out.
  const load = async (...urls: string[]) => {
    for (const url of urls) {
      await files.file(url)
      // Files are written to disk after they were returned.
      await vi.waitFor(async () => expect([...disk.keys()]).toContain(await fileNameForUrl(url)))
      // Make sure that the next file has a later last use.
      await new Promise((resolve) => setTimeout(resolve, 2))
    }
  }
  const setImageType = (type: string) => {
    imageType = type
  }
  return { files, index, disk, invalidated, fetched, load, setImageType }
}

test('downloads each file once, and evicts the least recently used ones when the cache is full', async () => {
  const { fetched, invalidated, index, disk, load } = await createCache()
  await load('a', 'b', 'c', 'd', 'a')
  expect(fetched).toEqual(['a', 'b', 'c', 'd'])

  // The cache itself saves a use only after 3 seconds, so set it here. The time in the future
  // ranks `a` behind the files loaded next.
  index.markUsed(['a'], Date.now() + 1000)
  // `e` fills the cache to exactly 1000 bytes, which is still allowed. `f` makes it 1200, so the
  // cache evicts down to 1000 * 0.9 = 900.
  await load('e', 'f')
  await vi.waitFor(() => expect(invalidated).toEqual(expect.arrayContaining(['b'])))
  expect(invalidated).not.toContain('a')
  expect(index.totalBytes).toBeLessThanOrEqual(1000)
  expect(disk.size * 200).toBe(index.totalBytes)
})

test.each<[string, { url?: string; full?: string[]; hasIndex?: boolean }]>([
  ['an error response', { url: 'missing' }],
  ['a captive portal page', { url: 'portal' }],
  ['a file that does not fit on the disk', { full: ['a'] }],
  ['a file while another tab holds the index', { hasIndex: false }],
])('does not cache %s', async (_, { url = 'a', ...options }) => {
  const { files, disk, index, load } = await createCache(options)
  // Only the error response rejects. The other files reach the caller although they aren't cached.
  await files.file(url).catch((error) => expect(String(error)).toContain('404'))
  // A full disk triggers an eviction, which must not hit the next file.
  await files.waitForWrite(url)
  await load('next')
  expect([...disk.keys()]).toEqual([await fileNameForUrl('next')])
  // `evictTo` returns the URLs it drops, so an entry left behind for the uncached file would show
  // up here.
  expect(index.evictTo(0)).not.toContain(url)
})

// With `a`, `b`, `c`, `x` and `y` the index counts 1000 bytes, so a failed write evicts only while
// more than 500 are left. The first failure gets below that, the second finds nothing to do, and
// `c` survives.
test('evicts files only once when several images find the disk full at the same time', async () => {
  const full = ['x', 'y']
  const { files, disk, load } = await createCache({ full })
  await load('a', 'b', 'c')
  await Promise.all(full.map((url) => files.file(url)))
  await Promise.all(full.map((url) => files.waitForWrite(url)))
  expect([...disk.keys()]).toEqual([await fileNameForUrl('c')])
})

test.each(['large', 'large, with Content-Length'])(
  'refuses a file too big to cache (%s) if only cacheable files are wanted, and loads it otherwise',
  async (url) => {
    const { files, disk } = await createCache()
    await expect(files.file(url, { onlyIfCacheable: true })).rejects.toBeInstanceOf(FileTooLargeError)
    expect((await files.file(url)).size).toBe(300)
    // This response has no length, so its body passes through the byte counter and must keep its
    // type.
    expect((await files.file('small', { onlyIfCacheable: true })).type).toBe('image/png')
    await vi.waitFor(async () => expect([...disk.keys()]).toEqual([await fileNameForUrl('small')]))
  },
)

// The fake disk stores no type and the server said `image/png`, so `video/mp4` can only come from
// the URL, despite its query.
test('restores the type of a video that is read from disk', async () => {
  const { files, load } = await createCache()
  await load('a.mp4?b')
  expect((await files.file('a.mp4?b')).type).toBe('video/mp4')
})

test('downloads a file again after it was removed', async () => {
  const { files, fetched, load } = await createCache()
  await load('a')
  await files.remove('a')
  await load('a')
  expect(fetched).toEqual(['a', 'a'])
})

test('keeps a returned file readable when a newer version replaces it on disk', async () => {
  const { files, disk, load, invalidated } = await createCache()
  await load('a')
  await vi.waitFor(() => expect(disk.size).toBe(1))
  const [name] = [...disk.keys()]
  // One day past the 7 days after which a cached file is downloaded again.
  const old = new File(['old'], name!, { lastModified: Date.now() - 8 * 24 * 3600 * 1000 })
  disk.set(name!, old)
  const handedOut = await files.file('a')
  await vi.waitFor(() => expect(invalidated).toEqual(['a']))
  // The fake disk can't make an overwritten `File` unreadable as a browser does, so check that a
  // copy was returned.
  expect(handedOut).not.toBe(old)
  expect(await handedOut.text()).toBe('old')
  expect(disk.get(name!)!.size).toBe(200)
})

test.each(['image/svg+xml', 'image/png'])(
  'replaces an outdated image with one of type %s',
  async (newType) => {
    const { files, disk, invalidated, setImageType } = await createCache()
    const isSvg = newType.startsWith('image/svg')
    const name = await fileNameForUrl('a')
    const [oldName, newName] = isSvg ? [name, `${name}.svg`] : [`${name}.svg`, name]
    disk.set(oldName, new File(['old'], oldName, { lastModified: 0 }))
    setImageType(newType)
    await files.file('a')
    await vi.waitFor(() => expect(invalidated).toEqual(['a']))
    // If the old file stayed, `getCached` could still return it, because it tries the name without
    // extension first.
    expect([...disk.keys()]).toEqual([newName])
    expect((await files.getCached('a'))!.size).toBe(200)
  },
)
