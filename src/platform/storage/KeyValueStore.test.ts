// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { afterEach, expect, test, vi } from 'vitest'
import { KeyValueStore } from './KeyValueStore'

const failures: string[] = []
/**
 * Each call creates another store on the same localStorage, which stands for a restart or a second
 * tab. The encryption key stays cached between them.
 */
const open = async () => {
  const store = new KeyValueStore({
    protectedKeys: ['token'],
    onFailure: (key) => void failures.push(key),
  })
  await store.open()
  return store
}

/** Loads the module again, because the encryption key is cached until the app closes. */
const importAfterRestart = () => {
  vi.resetModules()
  return import('./KeyValueStore')
}

afterEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
  failures.length = 0
})

test('keeps values after a restart, and encrypts the protected ones on disk', async () => {
  const store = await open()
  store.set('token', 'hush')
  store.set('muted', true)
  store.set('count', 3)
  await store.saved

  expect(JSON.stringify({ ...localStorage })).not.toContain('hush')
  const next = await open()
  expect(['token', 'muted', 'count'].map((key) => next.get(key))).toEqual(['hush', true, 3])
})

test('saves a sign-out synchronously, even if the token is still being encrypted', async () => {
  const store = await open()
  store.set('token', 'hush')
  store.set('token', '')
  expect((await open()).get('token')).toBe('')
  // Encrypting "hush" finishes only now. `writeEncrypted` sees that the value in memory is
  // different and leaves the empty one on disk.
  await store.saved
  expect((await open()).get('token')).toBe('')
})

test('treats damaged entries as missing', async () => {
  const store = await open()
  store.set('token', 'hush')
  await store.saved
  // The first two fail to decrypt, the third is JSON but not a storable type, and the last can't
  // be parsed. None counts as locked, because the key itself is available.
  for (const damaged of ['~', '~AAAA', '{"a":1}', 'no json']) {
    localStorage.setItem('zorvi.token', damaged)
    const next = await open()
    expect([next.get('token'), next.isLocked('token')]).toEqual([undefined, false])
  }
})

test('keeps protected entries for the next start if the browser does not provide the key', async () => {
  const store = await open()
  store.set('token', 'hush')
  await store.saved
  // Makes loading the key fail. The freshly imported module has none cached, so it can't decrypt
  // the entry, but must leave it on disk.
  const opening = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('Internal error', 'UnknownError')
  })
  const { KeyValueStore } = await importAfterRestart()
  const next = new KeyValueStore({ protectedKeys: ['token'] })
  await next.open()
  expect([next.get('token'), next.isLocked('token')]).toEqual([undefined, true])

  opening.mockRestore()
  expect((await open()).get('token')).toBe('hush')
  // Replaces the encrypted entry with a plain empty one, which needs no key.
  next.set('token', '')
  expect(next.isLocked('token')).toBe(false)
})

test('on a full disk, keeps a new value in memory and removes the old one from disk', async () => {
  const store = await open()
  store.set('name', 'old')
  // Only `setItem` fails. `removeItem` still works, so the outdated value can be deleted.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  store.set('name', 'new')

  expect([store.get('name'), failures]).toEqual(['new', ['name']])
  expect((await open()).get('name')).toBeUndefined()
})

test('gets values that another tab writes while the store is opening', async () => {
  const other = await open()
  other.set('token', 'hush')
  await other.saved
  // Not awaited: the store has already subscribed, listed the keys and begun to decrypt the old
  // token. The new token must win over that result, and "draft", which wasn't listed, can only
  // arrive through its event.
  const opening = open()
  other.set('token', '')
  other.set('draft', 'Look')
  for (const key of ['token', 'draft']) {
    // Browsers notify only the other tabs of a write. Here all stores share one window, so the
    // event is sent by hand, with the prefixed key and the storage area that the listener checks.
    window.dispatchEvent(new StorageEvent('storage', { key: `zorvi.${key}`, storageArea: localStorage }))
  }

  const store = await opening
  expect(['token', 'draft'].map((key) => store.get(key))).toEqual(['', 'Look'])
})

test('updates a value and calls back when another tab changes it', async () => {
  const store = await open()
  const changed = vi.fn()
  store.onExternalChange(changed)
  const other = await open()
  other.set('token', 'hush')
  await other.saved
  window.dispatchEvent(new StorageEvent('storage', { key: 'zorvi.token', storageArea: localStorage }))

  // The listener is called after decryption, which is asynchronous, and gets the key without its
  // prefix.
  await vi.waitFor(() => expect(changed).toHaveBeenCalledWith('token'))
  expect(store.get('token')).toBe('hush')
})
