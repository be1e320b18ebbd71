import { randomBytes } from 'node:crypto'
import { createReadStream, createWriteStream, mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { Accounts } from '../accounts/Accounts'
import { Refusal } from '../Refusal'
import type { Collection, Store } from '../Store'
import { makeThumbnail } from './makeThumbnail'

export interface StoredFile {
  /** Also its name on the disk: what the sender calls the file decides no path. */
  id: string
  name: string
  type: string
  size: number
  ownerId: string
  createdAt: string
  /** The id of a smaller picture of it, when it is a picture that can be read. */
  thumbnailId?: string
}

export type NewFile = Pick<StoredFile, 'name' | 'type' | 'ownerId'>

export const maxFileBytes = 256 * 1024 * 1024

/** The files that people and the assistant send, in the data folder. */
export class Files {
  private readonly records: Collection<StoredFile>
  private openedFolder: string | undefined

  /** Without a folder they end with the machine's temporary files, as tests like it. */
  constructor(
    private readonly store: Store,
    private readonly accounts: Accounts,
    private readonly folder?: string,
  ) {
    this.records = store.collection('files')
  }

  newId(): string {
    return randomBytes(16).toString('hex')
  }

  get(id: string): StoredFile | undefined {
    return this.records.get(id)
  }

  /** The file behind an address that `pathOf` has made. */
  byPath(path: string): StoredFile | undefined {
    return this.get(path.match(/\/files\/([0-9a-f]{32})(\.\w+)?$/)?.[1] ?? '')
  }

  /** Where it is served. The ending tells the app what kind of file it is. */
  pathOf({ id, name }: Pick<StoredFile, 'id' | 'name'>): string {
    const ending = name.match(/\.\w{1,8}$/)?.[0] ?? ''
    return `/files/${id}${ending.toLowerCase()}`
  }

  async add(content: Readable | Uint8Array, file: NewFile, id = this.newId()): Promise<StoredFile> {
    const path = this.diskPath(id)
    const thumbnailId = this.newId()
    try {
      const whole = content instanceof Readable ? limitSize(content, maxFileBytes) : [content]
      await pipeline(whole, createWriteStream(path, { flush: true }))
      const { size } = await stat(path)
      if (size === 0) throw new Refusal(400, 'This file is empty.')
      const thumbnail = await makeThumbnail(path, file.type)
      if (thumbnail) await writeFile(this.diskPath(thumbnailId), thumbnail, { flush: true })
      // Whoever deletes their account meanwhile leaves nothing behind.
      if (!this.accounts.byId(file.ownerId)) throw new Refusal(401, 'This account no longer exists.')
      const createdAt = new Date().toISOString()
      if (thumbnail) {
        const name = `${file.name.replace(/\.\w+$/, '')}.jpg`
        const { length } = thumbnail
        const small = { ...file, id: thumbnailId, name, type: 'image/jpeg', size: length, createdAt }
        this.records.put(thumbnailId, small)
      }
      const record = { ...file, id, size, createdAt, ...(thumbnail && { thumbnailId }) }
      this.records.put(id, record)
      return record
    } catch (error) {
      for (const written of [id, thumbnailId]) await rm(this.diskPath(written), { force: true })
      throw error
    }
  }

  read(id: string, range?: { start: number; end: number }): Readable {
    return createReadStream(this.diskPath(id), range)
  }

  /** All that the person has sent, but for what is in use at one of these addresses. */
  removeUser(ownerId: string, used: string[]): void {
    for (const file of this.records.all()) {
      if (file.ownerId !== ownerId || used.some((address) => address.includes(file.id))) continue
      this.delete(file.id)
    }
  }

  /** Those of the person's files that a text names, but for what others name as well. */
  deleteUnreferenced(text: string, ownerId: string, others: () => Iterable<string>): void {
    const named = fileIdsIn(text).filter((id) => this.get(id)?.ownerId === ownerId)
    if (named.length === 0) return
    const used = new Set<string>()
    for (const other of others()) for (const id of fileIdsIn(other)) used.add(id)
    // A picture and its small copy go together.
    const pictures = new Map(this.records.all().map((file) => [file.thumbnailId, file]))
    for (const id of named) {
      const { id: whole, thumbnailId = whole } = pictures.get(id) ?? { id, ...this.get(id) }
      if (used.has(whole) || used.has(thumbnailId)) continue
      for (const part of [whole, thumbnailId]) this.delete(part)
    }
  }

  private delete(id: string): void {
    this.records.delete(id)
    this.store.afterFlush(() => rmSync(this.diskPath(id), { force: true }))
  }

  private diskPath(id: string): string {
    this.openedFolder ??= this.openFolder()
    return join(this.openedFolder, id)
  }

  private openFolder(): string {
    if (!this.folder) return mkdtempSync(join(tmpdir(), 'zorvi-files-'))
    const folder = join(this.folder, 'files')
    mkdirSync(folder, { recursive: true })
    // Whatever was still coming when the process ended.
    const unknown = readdirSync(folder).filter((name) => /^[0-9a-f]{32}$/.test(name) && !this.get(name))
    for (const name of unknown) rmSync(join(folder, name))
    return folder
  }
}

const fileIdsIn = (text: string) => Array.from(text.matchAll(/\/files\/([0-9a-f]{32})/g), ([, id]) => id!)

/** Lets so many bytes through and then refuses. Where it breaks off, that is no fault of ours. */
async function* limitSize(content: Readable, most: number): AsyncGenerator<Uint8Array> {
  let size = 0
  try {
    for await (const chunk of content) {
      size += chunk.length
      if (size > most) break
      yield chunk
    }
  } catch {
    throw new Refusal(400, 'This file didn’t upload completely. Please send it again.')
  }
  if (size > most) throw new Refusal(413, 'This file is too large. The limit is 256 MB.')
}
