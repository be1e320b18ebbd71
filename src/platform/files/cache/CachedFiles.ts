import { hashUrl } from '../hashUrl'
import type { OpfsFolder } from '../OpfsFolder'
import { withMediaType } from '../withMediaType'
import type { CacheIndex } from './CacheIndex'
import { fetchFile, maxCachedFileBytes } from './fetchFile'

const revalidateAfterMs = 7 * 24 * 3600 * 1000

interface DownloadOptions {
  /** Hears from 0 to 1 how much has come, where the length is known. */
  onProgress?: ((fraction: number) => void) | undefined
  cache?: RequestCache | undefined
  /** Ends the download. */
  signal?: AbortSignal | undefined
  /** Nobody has asked for it but a view: it comes only if it can be kept, or each view would fetch it again. */
  onlyIfCacheable?: boolean | undefined
}

/**
 * Fetches a file once and keeps it. A kept file is read without the index, so that the first picture of a start
 * appears at once, and in every tab; only the tab that has the index stores new files and makes room for them.
 */
export class CachedFiles {
  private readonly recentlyUsed = new Set<string>()
  /** What is being written, by address. */
  private readonly pendingWrites = new Map<string, Promise<void>>()
  /** Until then, files that are no longer in the index still take their room. */
  private pendingDeletion = Promise.resolve()

  constructor(
    private readonly files: OpfsFolder,
    /** Asked when there is something to write down. Undefined while another tab has it, or for good. */
    private readonly index: () => Promise<CacheIndex | undefined>,
    /** Files that are no longer there: what was made from them can't be read any more. */
    private readonly onInvalidated: (addresses: string[]) => void,
    private readonly maxBytes = 4 * maxCachedFileBytes,
  ) {}

  async file(address: string, wish: DownloadOptions = {}): Promise<Blob> {
    const kept = await this.getCached(address)
    if (!kept) return this.download(address, wish)
    this.markUsed(address)
    if (Date.now() - kept.lastModified < revalidateAfterMs) return kept
    // Whoever serves it may have put another picture at the same address: the next start shows that one. A file that
    // is written anew can't be read any more by whoever got it before, so this one leaves as a copy.
    const copy = new Blob([await kept.arrayBuffer()], { type: kept.type })
    this.download(address, { onlyIfCacheable: true }).catch(() => {})
    return copy
  }

  async getCached(address: string): Promise<File | undefined> {
    const name = await hashUrl(address)
    const file = await this.files.read(name)
    return file ? withMediaType(file, address) : this.files.read(`${name}.svg`)
  }

  async remove(address: string): Promise<void> {
    // Otherwise it would be there again.
    await this.waitForWrite(address)
    const index = await this.index()
    index?.remove(address)
    await this.delete(address)
  }

  /** What was handed out is kept a moment later, or not at all. */
  async waitForWrite(address: string): Promise<void> {
    await this.pendingWrites.get(address)
  }

  private async download(address: string, { onlyIfCacheable, ...wish }: DownloadOptions): Promise<Blob> {
    const maxBytes = this.maxBytes / 4
    const content = await fetchFile(address, { ...wish, ...(onlyIfCacheable && { maxBytes }) })
    // A web page in place of a file is the excuse of some network on the way.
    const isKept = content.size > 0 && content.size <= maxBytes && !content.type.startsWith('text/html')
    if (isKept) {
      const written = this.store(address, content).catch((error) => {
        console.warn(`${address} is not kept:`, error)
      })
      this.pendingWrites.set(address, written)
      void written.then(() => this.pendingWrites.delete(address))
    }
    return content
  }

  private async store(address: string, content: Blob): Promise<void> {
    const index = await this.index()
    if (!index) return
    index.add(address, content.size)
    await this.evictTo(index, this.maxBytes)
    // Pictures show their kind by their content, all but these; the ending brings it back.
    const ending = content.type.startsWith('image/svg') ? '.svg' : ''
    const isRenewed = (await this.getCached(address)) !== undefined
    const { totalBytes } = index
    try {
      await this.files.write((await hashUrl(address)) + ending, content)
      if (isRenewed) this.onInvalidated([address])
    } catch (error) {
      index.remove(address)
      // The phone is full: it needs the room more than we do. Those that find it so together make room once.
      await this.evictTo(index, totalBytes / 2)
      throw error
    }
  }

  private async evictTo(index: CacheIndex, limit: number): Promise<void> {
    await this.pendingDeletion
    if (index.totalBytes <= limit) return
    const gone = index.evictTo(limit * 0.9)
    this.pendingDeletion = this.deleteAll(gone)
    await this.pendingDeletion
    this.onInvalidated(gone)
  }

  private async deleteAll(addresses: string[]): Promise<void> {
    for (const address of addresses) await this.delete(address)
  }

  private async delete(address: string): Promise<void> {
    const name = await hashUrl(address)
    await this.files.delete(name)
    await this.files.delete(`${name}.svg`)
  }

  /** Written down together, when the screen has had its pictures. */
  private markUsed(address: string): void {
    if (this.recentlyUsed.size === 0) {
      setTimeout(async () => {
        const used = [...this.recentlyUsed]
        this.recentlyUsed.clear()
        const index = await this.index()
        index?.markUsed(used)
      }, 3000)
    }
    this.recentlyUsed.add(address)
  }
}
