import Dexie, { type DexieOptions } from 'dexie'
import { Vault } from '../storage/Vault'

export interface ImLogin {
  userId: string
  token: string
}

/** The login that this browser takes up again at the next start; the token lies encrypted. */
export class LoginStore {
  private readonly database: Dexie
  private readonly values
  private readonly vault = new Vault()
  private pendingSave = Promise.resolve()

  constructor(options?: DexieOptions) {
    this.database = new Dexie('zorvi-im', options)
    this.database.version(1).stores({ values: '' })
    this.values = this.database.table<string, string>('values')
  }

  async load(): Promise<ImLogin | undefined> {
    const [userId, sealed] = await this.values.bulkGet(['userId', 'token'])
    if (!userId || !sealed) return undefined
    try {
      return { userId, token: await this.vault.decrypt(sealed) }
    } catch {
      return undefined // The browser has lost its key: the app fetches a new token.
    }
  }

  save(login: ImLogin): Promise<void> {
    this.pendingSave = this.write(login)
    return this.pendingSave
  }

  async clear(): Promise<void> {
    // The user may sign out while their login is on its way to the disk.
    await this.pendingSave.catch(() => {})
    await this.values.bulkDelete(['userId', 'token'])
  }

  private async write({ userId, token }: ImLogin): Promise<void> {
    await this.values.bulkPut([userId, await this.vault.encrypt(token)], ['userId', 'token'])
  }

  /** The service tells devices apart by it. */
  async deviceId(): Promise<string> {
    return this.database.transaction('rw', this.values, async () => {
      const known = await this.values.get('deviceId')
      const id = known ?? crypto.randomUUID()
      // A full phone connects all the same.
      if (!known) await this.values.put(id, 'deviceId')
      return id
    })
  }
}
