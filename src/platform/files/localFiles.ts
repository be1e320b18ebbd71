import { mimeType } from './mimeType'
import { OriginFolder } from './OriginFolder'

const scheme = 'local:'

/** The list of photos used last has no name. */
type Keeper = '' | `.${string}`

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
  private readonly kept = new OriginFolder('local')

  /** Known until the app closes; see `keep`. */
  add(content: Blob, name = content instanceof File ? content.name : 'file'): string {
    const safe = safeName(name)
    const path = `${scheme}${crypto.randomUUID()}/${safe}`
    this.files.set(path, new File([content], safe, { type: content.type || mimeType(safe) || '' }))
    return path
  }

  /**
   * Lets the file outlive the app's closing, until whoever keeps it has dropped it: each has a copy of its own. False
   * when the phone has no room for it.
   */
  async keep(path: string, keeper: Keeper): Promise<boolean> {
    const name = copyOf(path, keeper)
    try {
      // Writing it once more would make what was read from there unreadable.
      if (!(await this.kept.read(name))) await this.kept.write(name, await this.file(path))
      return true
    } catch (error) {
      console.warn(`${path} lasts only until the app closes:`, error)
      return false
    }
  }

  async file(path: string): Promise<File> {
    const known = this.files.get(path)
    if (known) return known
    const kept = isLocalFile(path) ? await this.firstKept(path) : undefined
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
    return this.readyUrl(path)!
  }

  /** The same for a file of this run, at once. */
  readyUrl(path: string): string | undefined {
    const file = this.files.get(path)
    const url = this.urls.get(path) ?? (file && URL.createObjectURL(file))
    if (url) this.urls.set(path, url)
    return url
  }

  /** Ends what `keep` began; a file that was added since the app was opened can still be used until it closes. */
  async drop(path: string, keeper: Keeper): Promise<void> {
    await this.kept.delete(copyOf(path, keeper))
    // The next one reads it from where another has kept it.
    if (this.onDisk.has(path)) this.forget(path)
  }

  async delete(path: string): Promise<void> {
    this.forget(path)
    for (const name of await this.copies(path)) await this.kept.delete(name)
  }

  private forget(path: string): void {
    const url = this.urls.get(path)
    if (url) URL.revokeObjectURL(url)
    this.urls.delete(path)
    this.files.delete(path)
    this.onDisk.delete(path)
  }

  private async firstKept(path: string): Promise<File | undefined> {
    for (const name of await this.copies(path)) {
      const file = await this.kept.read(name)
      if (file) return file
    }
    return undefined
  }

  private async copies(path: string): Promise<string[]> {
    return (await this.kept.names()).filter((name) => name.split('.')[0] === keyOf(path))
  }
}

const keyOf = (path: string) => path.slice(scheme.length).split('/')[0]!
const copyOf = (path: string, keeper: Keeper) => keyOf(path) + encodeURIComponent(keeper)

/** Without what would split the path, end the line or turn the reading direction. */
function safeName(name: string): string {
  const safe = name.replace(/[/\\\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '_').slice(-120)
  return safe.replaceAll('_', '').trim() === '' ? 'file' : safe
}

export const localFiles = new LocalFiles()
