import Dexie, { type DexieOptions } from 'dexie'
import { Encryptor } from '../storage/Encryptor'

export interface LoginCredentials {
  userId: string
  token: string
}

/** Stores the login, with an encrypted token, to resume it at the next start. */
export class LoginStore {
  private readonly database: Dexie
  private readonly values
  private readonly encryptor = new Encryptor()
  private pendingSave = Promise.resolve()

  constructor(options?: DexieOptions) {
    this.database = new Dexie('zorvi-im', options)
    this.database.version(1).stores({ values: '' })
    this.values = this.database.table<string, string>('values')
  }

  async load(): Promise<LoginCredentials | undefined> {
    const [userId, encryptedToken] = await this.values.bulkGet(['userId', 'token'])
    if (!userId || !encryptedToken) return undefined
    try {
      return { userId, token: await this.encryptor.decrypt(encryptedToken) }
    } catch {
      return undefined // The browser has lost its key, so the app has to fetch a new token.
    }
  }

  save(login: LoginCredentials): Promise<void> {
    this.pendingSave = this.write(login)
    return this.pendingSave
  }

  async clear(): Promise<void> {
    // The user may sign out while their login is still being saved.
    await this.pendingSave.catch(() => {})
    await this.values.bulkDelete(['userId', 'token'])
  }

  private async write({ userId, token }: LoginCredentials): Promise<void> {
    await this.values.bulkPut([userId, await this.encryptor.encrypt(token)], ['userId', 'token'])
  }

  /** Identifies this browser to the service. */
  async deviceId(): Promise<string> {
    return this.database.transaction('rw', this.values, async () => {
      const storedId = await this.values.get('deviceId')
      const id = storedId ?? crypto.randomUUID()
      // Only write if necessary, so that known devices can connect even if the disk is full.
      if (!storedId) await this.values.put(id, 'deviceId')
      return id
    })
  }
}
