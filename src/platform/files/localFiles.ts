import { mimeType } from './mimeType'
import { OpfsFolder } from './OpfsFolder'

const scheme = 'local:'

/** The list of photos used last has no name. */
type CopyOwner = '' | `.${string}`

export const isLocalFile = (path: string): boolean => path.startsWith(scheme)

/** The last part of a path or address. */
export const fileName = (path: string): string => path.slice(path.lastIndexOf('/') + 1)

/**
 * The web has no file paths. A file that was picked, taken or downloaded gets an id here, which stands wherever a
 * local path is spoken of: "local:<key>/<name>". It ends in the file's name, as a path does.
 */
class LocalFiles {
  private readonly files = new Map<string, File>()
  private readonly urls = new Map<string, string>()
  /** Those of `files` that can be read only while the disk has them. */
  private readonly onDisk = new Set<string>()
  private readonly persistedFiles = new OpfsFolder('local')

  /** Known until the app closes; see `keep`. */
  add(content: Blob, name = content instanceof File ? content.name : 'file'): string {
    const safe = sanitizeFileName(name)
    const path = `${scheme}${crypto.randomUUID()}/${safe}`
    this.files.set(path, new File([content], safe, { type: content.type || mimeType(safe) || '' }))
    return path
  }

  /**
   * Lets the file outlive the app's closing, until whoever keeps it has dropped it: each has a copy of its own. False
   * when the phone has no room for it.
   */
  async persist(path: string, keeper: CopyOwner): Promise<boolean> {
    const name = copyName(path, keeper)
    try {
      // Writing it once more would make what was read from there unreadable.
      if (!(await this.persistedFiles.read(name)))
        await this.persistedFiles.write(name, await this.file(path))
      return true
    } catch (error) {
      console.warn(`${path} lasts only until the app closes:`, error)
      return false
    }
  }

  async file(path: string): Promise<File> {
    const known = this.files.get(path)
    if (known) return known
    const kept = isLocalFile(path) ? await this.readPersisted(path) : undefined
    if (!kept) throw new Error(`File not found: ${path}`)
    const name = fileName(path)
    const file = new File([kept], name, { type: mimeType(name) ?? '', lastModified: kept.lastModified })
    this.files.set(path, file)
    this.onDisk.add(path)
    return file
  }

  /** An object URL that shows the file, the same each time. */
  async url(path: string): Promise<string> {
    await this.file(path)
    return this.urlIfReady(path)!
  }

  /** The same for a file of this run, at once. */
  urlIfReady(path: string): string | undefined {
    const file = this.files.get(path)
    const url = this.urls.get(path) ?? (file && URL.createObjectURL(file))
    if (url) this.urls.set(path, url)
    return url
  }

  /** Ends what `keep` began; a file that was added since the app was opened can still be used until it closes. */
  async releasePersisted(path: string, keeper: CopyOwner): Promise<void> {
    await this.persistedFiles.delete(copyName(path, keeper))
    // The next one reads it from where another has kept it.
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

  private async persistedCopies(path: string): Promise<string[]> {
    return (await this.persistedFiles.fileNames()).filter((name) => name.split('.')[0] === fileKey(path))
  }
}

const fileKey = (path: string) => path.slice(scheme.length).split('/')[0]!
const copyName = (path: string, keeper: CopyOwner) => fileKey(path) + encodeURIComponent(keeper)

/** Without what would split the path, end the line or turn the reading direction. */
function sanitizeFileName(name: string): string {
  const safe = name.replace(/[/\\\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '_').slice(-120)
  return safe.replaceAll('_', '').trim() === '' ? 'file' : safe
}

export const localFiles = new LocalFiles()
