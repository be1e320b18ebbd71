import { fileNameForUrl } from '../fileNameForUrl'
import type { OpfsFolder } from '../OpfsFolder'
import { withAudioOrVideoType } from '../withAudioOrVideoType'
import type { CacheIndex } from './CacheIndex'
import { fetchBlob, maxCachedFileBytes } from './fetchBlob'

const revalidateAfterMs = 7 * 24 * 3600 * 1000

interface DownloadOptions {
  /** Gets the downloaded fraction, from 0 to 1, if the size is known. */
  onProgress?: ((fraction: number) => void) | undefined
  cache?: RequestCache | undefined
  signal?: AbortSignal | undefined
  /** Rejects files that are too large to cache. For images, which each view would otherwise download again. */
  onlyIfCacheable?: boolean | undefined
}

/**
 * Downloads files once and caches them on disk. Reading doesn't need the index, so that images appear at once after a
 * start, and in every tab. Only the tab that holds the index writes and evicts files.
 */
export class DiskFileCache {
  private readonly recentlyUsed = new Set<string>()
  /** Writes in progress, by URL. */
  private readonly pendingWrites = new Map<string, Promise<void>>()
  /** Settled once all files that were evicted from the index are deleted from disk, too. */
  private pendingDeletion = Promise.resolve()

  constructor(
    private readonly files: OpfsFolder,
    /** Only called to write something. Undefined while another tab holds the index, or if there is none. */
    private readonly index: () => Promise<CacheIndex | undefined>,
    /** Called when files were deleted or replaced. Object URLs that were made from them are unreadable now. */
    private readonly onInvalidated: (urls: string[]) => void,
    private readonly maxBytes = 4 * maxCachedFileBytes,
  ) {}

  async file(url: string, options: DownloadOptions = {}): Promise<Blob> {
    const cached = await this.getCached(url)
    if (!cached) return this.download(url, options)
    this.markUsed(url)
    if (Date.now() - cached.lastModified < revalidateAfterMs) return cached
    // Stale-while-revalidate: if the image at this URL has changed, the next start shows the new one. Return a copy,
    // because overwriting a file makes `File` objects that were read from it unreadable.
    const copy = new Blob([await cached.arrayBuffer()], { type: cached.type })
    this.download(url, { onlyIfCacheable: true }).catch(() => {})
    return copy
  }

  async getCached(url: string): Promise<File | undefined> {
    const name = await fileNameForUrl(url)
    const file = await this.files.read(name)
    // SVG images are stored with an extension, because browsers can't recognize them by their content.
    return file ? withAudioOrVideoType(file, url) : this.files.read(`${name}.svg`)
  }

  async remove(url: string): Promise<void> {
    // A pending write would bring the file back.
    await this.waitForWrite(url)
    const index = await this.index()
    index?.remove(url)
    await this.delete(url)
  }

  /** `file` resolves before the download is written to disk. This waits for the write, successful or not. */
  async waitForWrite(url: string): Promise<void> {
    await this.pendingWrites.get(url)
  }

  private async download(url: string, { onlyIfCacheable, ...options }: DownloadOptions): Promise<Blob> {
    const maxFileBytes = this.maxBytes / 4
    const content = await fetchBlob(url, { ...options, ...(onlyIfCacheable && { maxBytes: maxFileBytes }) })
    // An HTML page instead of a file comes from a captive portal or a proxy.
    const isCacheable =
      content.size > 0 && content.size <= maxFileBytes && !content.type.startsWith('text/html')
    if (isCacheable) {
      const written = this.store(url, content).catch((error) => {
        console.warn(`Could not cache ${url}:`, error)
      })
      this.pendingWrites.set(url, written)
      void written.then(() => this.pendingWrites.delete(url))
    }
    return content
  }

  private async store(url: string, content: Blob): Promise<void> {
    const index = await this.index()
    if (!index) return
    index.add(url, content.size)
    await this.evictTo(index, this.maxBytes)
    // Browsers recognize images by their content, except for SVG, which gets its type back from the file extension.
    const name = await fileNameForUrl(url)
    const isSvg = content.type.startsWith('image/svg')
    const isReplaced = (await this.getCached(url)) !== undefined
    const { totalBytes } = index
    try {
      await this.files.write(isSvg ? `${name}.svg` : name, content)
      if (isReplaced) {
        // The previous image may have been of the other type, and `getCached` would still find it.
        await this.files.delete(isSvg ? name : `${name}.svg`)
        this.onInvalidated([url])
      }
    } catch (error) {
      index.remove(url)
      // The disk is full, so free half of the cache. The limit comes from the size before the write: if several writes
      // fail at the same time, only the first one frees space.
      await this.evictTo(index, totalBytes / 2)
      throw error
    }
  }

  private async evictTo(index: CacheIndex, maxBytes: number): Promise<void> {
    await this.pendingDeletion
    if (index.totalBytes <= maxBytes) return
    // Free a little more, so that not every new file causes an eviction.
    const evicted = index.evictTo(maxBytes * 0.9)
    this.pendingDeletion = this.deleteAll(evicted)
    await this.pendingDeletion
    this.onInvalidated(evicted)
  }

  private async deleteAll(urls: string[]): Promise<void> {
    for (const url of urls) await this.delete(url)
  }

  private async delete(url: string): Promise<void> {
    const name = await fileNameForUrl(url)
    await this.files.delete(name)
    await this.files.delete(`${name}.svg`)
  }

  /** Records the file's last use. Saves in batches after a delay, so that the images on the screen load first. */
  private markUsed(url: string): void {
    if (this.recentlyUsed.size === 0) {
      setTimeout(async () => {
        const used = [...this.recentlyUsed]
        this.recentlyUsed.clear()
        const index = await this.index()
        index?.markUsed(used)
      }, 3000)
    }
    this.recentlyUsed.add(url)
  }
}
