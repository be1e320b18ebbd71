import { randomBytes } from 'node:crypto'
import { createReadStream, createWriteStream, mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { Accounts } from '../accounts/Accounts'
import { HttpError } from '../HttpError'
import type { Collection, Store } from '../Store'
import { makeThumbnail } from './makeThumbnail'

export interface StoredFile {
  /** Also the file's name on disk, so that the sender's file name is never part of a path. */
  id: string
  name: string
  type: string
  size: number
  ownerId: string
  createdAt: string
  /** Id of the thumbnail, if this is an image that has one. */
  thumbnailId?: string
}

export type NewFile = Pick<StoredFile, 'name' | 'type' | 'ownerId'>

export const maxFileBytes = 256 * 1024 * 1024

/** Uploaded files, stored in the data folder. */
export class Files {
  private readonly records: Collection<StoredFile>
  private openedFolder: string | undefined

  /** Without a folder, files are stored in a temporary one, for tests. */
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

  /** Finds the file for a URL or path that `pathOf` has created. */
  byPath(path: string): StoredFile | undefined {
    return this.get(path.match(/\/files\/([0-9a-f]{32})(\.\w+)?$/)?.[1] ?? '')
  }

  /** The extension tells the app what type of file it is. */
  pathOf({ id, name }: Pick<StoredFile, 'id' | 'name'>): string {
    const extension = name.match(/\.\w{1,8}$/)?.[0] ?? ''
    return `/files/${id}${extension.toLowerCase()}`
  }

  async add(content: Readable | Uint8Array, file: NewFile, id = this.newId()): Promise<StoredFile> {
    const path = this.diskPath(id)
    const thumbnailId = this.newId()
    try {
      const chunks = content instanceof Readable ? limitSize(content, maxFileBytes) : [content]
      await pipeline(chunks, createWriteStream(path, { flush: true }))
      const { size } = await stat(path)
      if (size === 0) throw new HttpError(400, 'This file is empty.')
      const thumbnail = await makeThumbnail(path, file.type)
      if (thumbnail) await writeFile(this.diskPath(thumbnailId), thumbnail, { flush: true })
      // The user may have deleted their account during the upload. Don't keep the file then.
      if (!this.accounts.byId(file.ownerId)) throw new HttpError(401, 'This account no longer exists.')
      const createdAt = new Date().toISOString()
      if (thumbnail) {
        const name = `${file.name.replace(/\.\w+$/, '')}.jpg`
        const thumbnailRecord = {
          ...file,
          id: thumbnailId,
          name,
          type: 'image/jpeg',
          size: thumbnail.length,
          createdAt,
        }
        this.records.put(thumbnailId, thumbnailRecord)
      }
      const record = { ...file, id, size, createdAt, ...(thumbnail && { thumbnailId }) }
      this.records.put(id, record)
      return record
    } catch (error) {
      for (const fileId of [id, thumbnailId]) await rm(this.diskPath(fileId), { force: true })
      throw error
    }
  }

  read(id: string, range?: { start: number; end: number }): Readable {
    return createReadStream(this.diskPath(id), range)
  }

  /** Deletes all files of a user, except those that one of `usedUrls` refers to. */
  removeUser(ownerId: string, usedUrls: string[]): void {
    for (const file of this.records.all()) {
      if (file.ownerId !== ownerId || usedUrls.some((url) => url.includes(file.id))) continue
      this.delete(file.id)
    }
  }

  /** Deletes this owner's files that `text` links to, unless one of `otherTexts` links to them as well. */
  deleteUnreferenced(text: string, ownerId: string, otherTexts: () => Iterable<string>): void {
    const referencedIds = fileIdsIn(text).filter((id) => this.get(id)?.ownerId === ownerId)
    if (referencedIds.length === 0) return
    const usedIds = new Set<string>()
    for (const otherText of otherTexts()) {
      for (const id of fileIdsIn(otherText)) usedIds.add(id)
    }
    // An image and its thumbnail are deleted together.
    const imagesByThumbnail = new Map(this.records.all().map((file) => [file.thumbnailId, file]))
    for (const id of referencedIds) {
      const linkedFile = { id, ...this.get(id) }
      const { id: imageId, thumbnailId = imageId } = imagesByThumbnail.get(id) ?? linkedFile
      if (usedIds.has(imageId) || usedIds.has(thumbnailId)) continue
      for (const fileId of [imageId, thumbnailId]) this.delete(fileId)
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
    // Partial uploads that a crash left behind.
    const partialUploads = readdirSync(folder).filter(
      (name) => /^[0-9a-f]{32}$/.test(name) && !this.get(name),
    )
    for (const name of partialUploads) rmSync(join(folder, name))
    return folder
  }
}

const fileIdsIn = (text: string) => Array.from(text.matchAll(/\/files\/([0-9a-f]{32})/g), ([, id]) => id!)

/** Passes the content on. Throws a client error if it is larger than `maxBytes`, or if the connection drops. */
async function* limitSize(content: Readable, maxBytes: number): AsyncGenerator<Uint8Array> {
  let size = 0
  try {
    for await (const chunk of content) {
      size += chunk.length
      // The error is thrown at the end, because `catch` would replace it.
      if (size > maxBytes) break
      yield chunk
    }
  } catch {
    throw new HttpError(400, 'This file didn’t upload completely. Please send it again.')
  }
  if (size > maxBytes) throw new HttpError(413, 'This file is too large. The limit is 256 MB.')
}
