import { Encryptor } from './Encryptor'
import { getWebStorage } from './getWebStorage'

export type StoredValue = string | number | boolean

interface Options {
  /** Keys of credentials, which are encrypted on disk. */
  protectedKeys?: Iterable<string>
  /** Called if an entry can't be read or written. A new value is still available until the app closes. */
  onFailure?: (key: string, error: unknown) => void
}

const prefix = 'zorvi.'
const encryptedPrefix = '~'

/**
 * Persists small values in localStorage, which all tabs share. After `open`, everything is in memory, so that reads and
 * writes are synchronous.
 */
export class KeyValueStore {
  /** Settled once all protected entries written so far are on disk. Others are saved synchronously. */
  saved: Promise<unknown> = Promise.resolve()

  private readonly listeners = new Set<(key?: string) => void>()
  private readonly values = new Map<string, StoredValue>()
  private readonly protectedKeys: ReadonlySet<string>
  private readonly onFailure: NonNullable<Options['onFailure']>
  private readonly encryptor = new Encryptor()
  private disk: Storage | undefined

  /** Until `open` is called, values are only kept in memory, which is handy for tests. */
  constructor({ protectedKeys = [], onFailure = () => {} }: Options = {}) {
    this.protectedKeys = new Set(protectedKeys)
    this.onFailure = onFailure
  }

  /** Unprotected entries can be read right after the call, protected ones once the promise has resolved. */
  async open(): Promise<void> {
    this.disk = getWebStorage('localStorage')
    if (!this.disk) {
      this.onFailure('all entries', new Error('The browser blocks site data'))
      return
    }
    // Subscribe before reading, because another tab may write in the meantime.
    window.addEventListener('storage', async ({ key, storageArea }) => {
      if (storageArea !== this.disk) return
      if (key === null) this.values.clear()
      else if (key.startsWith(prefix)) await this.loadEntry(key.slice(prefix.length))
      else return
      for (const listener of this.listeners) listener(key?.slice(prefix.length))
    })
    const keys = Object.keys(this.disk).filter((key) => key.startsWith(prefix))
    await Promise.all(keys.map((key) => this.loadEntry(key.slice(prefix.length))))
  }

  /** Calls back after another tab has changed an entry, or cleared all (no key). Returns an unsubscribe function. */
  onExternalChange(listener: (key?: string) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  get(key: string): StoredValue | undefined {
    return this.values.get(key)
  }

  /** True if the entry is on disk, but the browser didn't provide the encryption key. The next start may succeed. */
  isLocked(key: string): boolean {
    const isEncrypted = this.disk?.getItem(prefix + key)?.startsWith(encryptedPrefix) ?? false
    return isEncrypted && !this.values.has(key) && !this.encryptor.hasKey
  }

  /** Also undefined if the value has another type. */
  getString(key: string): string | undefined {
    const value = this.get(key)
    return typeof value === 'string' ? value : undefined
  }

  getBoolean(key: string): boolean | undefined {
    const value = this.get(key)
    return typeof value === 'boolean' ? value : undefined
  }

  set(key: string, value: StoredValue): void {
    this.values.set(key, value)
    // An empty value has nothing to hide, and a sign-out must be saved synchronously.
    if (this.protectedKeys.has(key) && value !== '') {
      const previousWrites = this.saved
      this.saved = this.writeEncrypted(key, value).then(() => previousWrites)
    } else {
      this.write(key, JSON.stringify(value))
    }
  }

  remove(key: string): void {
    this.values.delete(key)
    this.disk?.removeItem(prefix + key)
  }

  keys(): string[] {
    return [...this.values.keys()]
  }

  clear(): void {
    for (const key of this.keys()) this.remove(key)
  }

  /** Damaged entries count as missing. */
  private async loadEntry(key: string): Promise<void> {
    const readEntry = () => this.disk?.getItem(prefix + key) ?? null
    const text = readEntry()
    try {
      const json = text?.startsWith(encryptedPrefix)
        ? await this.encryptor.decrypt(text.slice(encryptedPrefix.length))
        : text
      // The entry has changed during decryption. Its new value is loaded separately.
      if (readEntry() !== text) return
      const value: unknown = json === null ? undefined : JSON.parse(json)
      if (isStoredValue(value)) this.values.set(key, value)
      else this.values.delete(key)
    } catch (error) {
      this.values.delete(key)
      this.onFailure(key, error)
    }
  }

  private async writeEncrypted(key: string, value: StoredValue): Promise<void> {
    try {
      const encrypted = encryptedPrefix + (await this.encryptor.encrypt(JSON.stringify(value)))
      if (this.values.get(key) === value) this.write(key, encrypted)
    } catch (error) {
      // Remove the old entry: it is better to be signed out at the next start than signed in as another user.
      if (this.values.get(key) === value) this.disk?.removeItem(prefix + key)
      this.onFailure(key, error)
    }
  }

  private write(key: string, text: string): void {
    try {
      this.disk?.setItem(prefix + key, text)
    } catch (error) {
      // The disk is probably full. Remove the old value, which is outdated.
      this.disk?.removeItem(prefix + key)
      this.onFailure(key, error)
    }
  }
}

function isStoredValue(value: unknown): value is StoredValue {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
}
