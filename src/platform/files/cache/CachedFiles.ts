import { keyOf } from '../keyOf'
import type { OriginFolder } from '../OriginFolder'
import { playable } from '../playable'
import type { CacheIndex } from './CacheIndex'
import { fetchFile, largestKept } from './fetchFile'

const week = 7 * 24 * 3600 * 1000

interface Wish {
  /** Hears from 0 to 1 how much has come, where the length is known. */
  onProgress?: ((fraction: number) => void) | undefined
  cache?: RequestCache | undefined
  /** Ends the download. */
  signal?: AbortSignal | undefined
  /** Nobody has asked for it but a view: it comes only if it can be kept, or each view would fetch it again. */
  isPicture?: boolean | undefined
}

/**
 * Fetches a file once and keeps it. A kept file is read without the index, so that the first picture of a start
 * appears at once, and in every tab; only the tab that has the index stores new files and makes room for them.
 */
export class CachedFiles {
  private readonly used = new Set<string>()
  /** What is being written, by address. */
  private readonly writing = new Map<string, Promise<void>>()
  /** Until then, files that are no longer in the index still take their room. */
  private deleted = Promise.resolve()

  constructor(
    private readonly files: OriginFolder,
    /** Asked when there is something to write down. Undefined while another tab has it, or for good. */
    private readonly index: () => Promise<CacheIndex | undefined>,
    /** Files that are no longer there: what was made from them can't be read any more. */
    private readonly onGone: (addresses: string[]) => void,
    private readonly limit = 4 * largestKept,
  ) {}

  async file(address: string, wish: Wish = {}): Promise<Blob> {
    const kept = await this.kept(address)
    if (!kept) return this.download(address, wish)
    this.markUsed(address)
    if (Date.now() - kept.lastModified < week) return kept
    // Whoever serves it may have put another picture at the same address: the next start shows that one. A file that
    // is written anew can't be read any more by whoever got it before, so this one leaves as a copy.
    const copy = new Blob([await kept.arrayBuffer()], { type: kept.type })
    this.download(address, { isPicture: true }).catch(() => {})
    return copy
  }

  async kept(address: string): Promise<File | undefined> {
    const name = await keyOf(address)
    const file = await this.files.read(name)
    return file ? playable(file, address) : this.files.read(`${name}.svg`)
  }

  async forget(address: string): Promise<void> {
    // Otherwise it would be there again.
    await this.whenWritten(address)
    const index = await this.index()
    index?.remove(address)
    await this.delete(address)
  }

  /** What was handed out is kept a moment later, or not at all. */
  async whenWritten(address: string): Promise<void> {
    await this.writing.get(address)
  }

  private async download(address: string, { isPicture, ...wish }: Wish): Promise<Blob> {
    const most = this.limit / 4
    const content = await fetchFile(address, { ...wish, ...(isPicture && { most }) })
    // A web page in place of a file is the excuse of some network on the way.
    const isKept = content.size > 0 && content.size <= most && !content.type.startsWith('text/html')
    if (isKept) {
      const written = this.keep(address, content).catch((error) => {
        console.warn(`${address} is not kept:`, error)
      })
      this.writing.set(address, written)
      void written.then(() => this.writing.delete(address))
    }
    return content
  }

  private async keep(address: string, content: Blob): Promise<void> {
    const index = await this.index()
    if (!index) return
    index.add(address, content.size)
    await this.shrink(index, this.limit)
    // Pictures show their kind by their content, all but these; the ending brings it back.
    const ending = content.type.startsWith('image/svg') ? '.svg' : ''
    const isRenewed = (await this.kept(address)) !== undefined
    const { size } = index
    try {
      await this.files.write((await keyOf(address)) + ending, content)
      if (isRenewed) this.onGone([address])
    } catch (error) {
      index.remove(address)
      // The phone is full: it needs the room more than we do. Those that find it so together make room once.
      await this.shrink(index, size / 2)
      throw error
    }
  }

  private async shrink(index: CacheIndex, limit: number): Promise<void> {
    await this.deleted
    if (index.size <= limit) return
    const gone = index.shrink(limit * 0.9)
    this.deleted = this.deleteAll(gone)
    await this.deleted
    this.onGone(gone)
  }

  private async deleteAll(addresses: string[]): Promise<void> {
    for (const address of addresses) await this.delete(address)
  }

  private async delete(address: string): Promise<void> {
    const name = await keyOf(address)
    await this.files.delete(name)
    await this.files.delete(`${name}.svg`)
  }

  /** Written down together, when the screen has had its pictures. */
  private markUsed(address: string): void {
    if (this.used.size === 0) {
      setTimeout(async () => {
        const used = [...this.used]
        this.used.clear()
        const index = await this.index()
        index?.markUsed(used)
      }, 3000)
    }
    this.used.add(address)
  }
}
