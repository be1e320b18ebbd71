import { getWebStorage } from './getWebStorage'
import { Vault } from './Vault'

export type StoredValue = string | number | boolean

interface Options {
  /** Entries that hold credentials: encrypted on the disk. */
  protectedKeys?: Iterable<string>
  /** A write that did not reach the disk; the value holds until the app closes. */
  onFailure?: (key: string, error: unknown) => void
}

const prefix = 'zorvi.'
const encryptedPrefix = '~'

/**
 * Small values that outlive the app's closing. After `open` everything is in memory: reads and writes are immediate,
 * the disk follows. Other tabs share the entries.
 */
export class KeyValueStore {
  /** Settled when the protected entries written until now are on the disk; the others are there at once. */
  saved: Promise<unknown> = Promise.resolve()

  private readonly listeners = new Set<(key?: string) => void>()
  private readonly values = new Map<string, StoredValue>()
  private readonly protectedKeys: ReadonlySet<string>
  private readonly onFailure: NonNullable<Options['onFailure']>
  private readonly vault = new Vault()
  private disk: Storage | undefined

  /** Keeps everything in memory only, as tests like it, until `open` is called. */
  constructor({ protectedKeys = [], onFailure = () => {} }: Options = {}) {
    this.protectedKeys = new Set(protectedKeys)
    this.onFailure = onFailure
  }

  /** The entries that are not protected can be read at once, the protected ones when this has resolved. */
  async open(): Promise<void> {
    this.disk = getWebStorage('localStorage')
    if (!this.disk) {
      this.onFailure('all entries', new Error('The browser keeps no data of sites'))
      return
    }
    // Before anything is read: another tab may write meanwhile.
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

  /** Told after another tab has changed an entry; without a key when it has erased all. Returns the way to stop. */
  onExternalChange(listener: (key?: string) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  get(key: string): StoredValue | undefined {
    return this.values.get(key)
  }

  /** It lies on the disk, but the browser did not give the key that opens it. Maybe it does at the next start. */
  isLocked(key: string): boolean {
    const isSealed = this.disk?.getItem(prefix + key)?.startsWith(encryptedPrefix) ?? false
    return isSealed && !this.values.has(key) && !this.vault.hasKey
  }

  /** Undefined also for a value of another type. */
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
    // The empty text hides nothing, and a sign-out must be on the disk at once.
    if (this.protectedKeys.has(key) && value !== '') {
      const before = this.saved
      this.saved = this.writeEncrypted(key, value).then(() => before)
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

  /** A damaged entry reads as absent. */
  private async loadEntry(key: string): Promise<void> {
    const written = () => this.disk?.getItem(prefix + key) ?? null
    const text = written()
    try {
      const json = text?.startsWith(encryptedPrefix)
        ? await this.vault.decrypt(text.slice(encryptedPrefix.length))
        : text
      // Changed again while it was being opened: that change brings its own value.
      if (written() !== text) return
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
      const sealed = encryptedPrefix + (await this.vault.encrypt(JSON.stringify(value)))
      if (this.values.get(key) === value) this.write(key, sealed)
    } catch (error) {
      // Better signed out after the next start than signed in as somebody else.
      if (this.values.get(key) === value) this.disk?.removeItem(prefix + key)
      this.onFailure(key, error)
    }
  }

  private write(key: string, text: string): void {
    try {
      this.disk?.setItem(prefix + key, text)
    } catch (error) {
      // What the full disk held before is outdated.
      this.disk?.removeItem(prefix + key)
      this.onFailure(key, error)
    }
  }
}

function isStoredValue(value: unknown): value is StoredValue {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
}
