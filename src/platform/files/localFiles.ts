import { mimeType } from './mimeType'
import { OpfsFolder } from './OpfsFolder'

const scheme = 'local:'

/** Who keeps a copy on disk: a draft, or the list of recent photos (""). */
type CopyOwner = '' | `.${string}`

export const isLocalFile = (path: string): boolean => path.startsWith(scheme)

/** The last segment of a path or URL. */
export const fileName = (path: string): string => path.slice(path.lastIndexOf('/') + 1)

/**
 * Files that were picked, recorded or downloaded. The web has no file paths, so each file gets an id to use in their
 * place: "local:<key>/<name>".
 */
class LocalFiles {
  private readonly files = new Map<string, File>()
  private readonly urls = new Map<string, string>()
  /** Paths in `files` that were read from disk, and become unreadable when their copy there is deleted. */
  private readonly onDisk = new Set<string>()
  private readonly persistedFiles = new OpfsFolder('local')

  /** Keeps the file until the app closes, or longer with `persist`. */
  add(content: Blob, name = content instanceof File ? content.name : 'file'): string {
    const safeName = sanitizeFileName(name)
    const path = `${scheme}${crypto.randomUUID()}/${safeName}`
    this.files.set(path, new File([content], safeName, { type: content.type || mimeType(safeName) || '' }))
    return path
  }

  /**
   * Saves a copy of the file on disk, until the same owner calls `releasePersisted`. Resolves to false if the disk is
   * full.
   */
  async persist(path: string, owner: CopyOwner): Promise<boolean> {
    const name = copyName(path, owner)
    try {
      // Don't overwrite a copy: `File` objects that were read from it would become unreadable.
      if (!(await this.persistedFiles.read(name)))
        await this.persistedFiles.write(name, await this.file(path))
      return true
    } catch (error) {
      console.warn(`Could not persist ${path}:`, error)
      return false
    }
  }

  async file(path: string): Promise<File> {
    const fileInMemory = this.files.get(path)
    if (fileInMemory) return fileInMemory
    const persistedFile = isLocalFile(path) ? await this.readPersisted(path) : undefined
    if (!persistedFile) throw new Error(`File not found: ${path}`)
    const name = fileName(path)
    const file = new File([persistedFile], name, {
      type: mimeType(name) ?? '',
      lastModified: persistedFile.lastModified,
    })
    this.files.set(path, file)
    this.onDisk.add(path)
    return file
  }

  /** Returns the file's object URL, the same one each time. */
  async url(path: string): Promise<string> {
    await this.file(path)
    return this.urlIfReady(path)!
  }

  /** Like `url`, but synchronous. Undefined if the file isn't in memory. */
  urlIfReady(path: string): string | undefined {
    const file = this.files.get(path)
    const url = this.urls.get(path) ?? (file && URL.createObjectURL(file))
    if (url) this.urls.set(path, url)
    return url
  }

  /** Deletes this owner's copy. Files that were added since the app was opened stay usable until it closes. */
  async releasePersisted(path: string, owner: CopyOwner): Promise<void> {
    await this.persistedFiles.delete(copyName(path, owner))
    // Another owner's copy is read from disk next time.
    if (this.onDisk.has(path)) this.removeFromMemory(path)
  }

  async delete(path: string): Promise<void> {
    this.removeFromMemory(path)
    for (const name of await this.persistedCopies(path)) await this.persistedFiles.delete(name)
  }

  private removeFromMemory(path: string): void {
    const url = this.urls.get(path)
    if (url) URL.revokeObjectURL(url)
    this.urls.delete(path)
    this.files.delete(path)
    this.onDisk.delete(path)
  }

  private async readPersisted(path: string): Promise<File | undefined> {
    for (const name of await this.persistedCopies(path)) {
      const file = await this.persistedFiles.read(name)
      if (file) return file
    }
    return undefined
  }

  /** Names of the file's copies on disk, one for each owner. */
  private async persistedCopies(path: string): Promise<string[]> {
    return (await this.persistedFiles.fileNames()).filter((name) => name.split('.')[0] === fileKey(path))
  }
}

const fileKey = (path: string) => path.slice(scheme.length).split('/')[0]!
const copyName = (path: string, owner: CopyOwner) => fileKey(path) + encodeURIComponent(owner)

/** Replaces slashes, control characters, and characters that change the text direction. */
function sanitizeFileName(name: string): string {
  const safeName = name.replace(/[/\\\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '_').slice(-120)
  return safeName.replaceAll('_', '').trim() === '' ? 'file' : safeName
}

export const localFiles = new LocalFiles()
