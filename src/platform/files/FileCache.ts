import { FileTooLargeError, fetchFile, maxCachedFileBytes } from './cache/fetchFile'
import { type CacheReply, type CacheRequest, invalidationChannel } from './cache/protocol'
import { isLocalFile, localFiles } from './localFiles'

/**
 * The pictures and files of the network that this phone has already fetched; shared by the whole app. The worker
 * that keeps them starts with the first one asked for. Without it, or without room, everything comes from the network.
 */
class FileCache {
  /** By address, as the next one. */
  private readonly urls = new Map<string, Promise<string>>()
  private readonly resolvedUrls = new Map<string, string>()
  private readonly pendingRequests = new Map<number, (reply: CacheReply) => void>()
  /** By address: whoever has asked last how far it is. */
  private readonly progressListeners = new Map<string, (fraction: number) => void>()
  /** Addresses whose file was no good, until another one has come. */
  private readonly damagedUrls = new Set<string>()
  private worker: Worker | undefined
  private isWorkerUnavailable = false
  private nextId = 1

  /**
   * An address that shows the file at once, from the cache or the network; rejects when neither has it. `onProgress`
   * hears from 0 to 1 how much has come, where that is known.
   */
  async url(source: string, onProgress?: (fraction: number) => void): Promise<string> {
    if (isLocalFile(source)) return localFiles.url(source)
    const address = toAbsoluteUrl(source)
    if (onProgress) this.progressListeners.set(address, onProgress)
    let url = this.urls.get(address)
    if (!url) {
      url = this.createUrl(address)
      this.urls.set(address, url)
      url.then(
        (shown) => this.resolvedUrls.set(address, shown),
        // One that was too large would be so again.
        (error) => error instanceof FileTooLargeError || this.urls.delete(address),
      )
    }
    if (onProgress) url.finally(() => this.progressListeners.delete(address)).catch(() => {})
    return url
  }

  /** What `url` has resolved to, for a view that must not blink when it comes back. */
  urlIfReady(source: string): string | undefined {
    if (isLocalFile(source)) return localFiles.urlIfReady(source)
    return URL.canParse(source, location.href) ? this.resolvedUrls.get(toAbsoluteUrl(source)) : undefined
  }

  /** False when it can't be had now. */
  preload(address: string): Promise<boolean> {
    return this.url(address).then(
      () => true,
      () => false,
    )
  }

  /** True when it is here without the network. */
  async isCached(source: string): Promise<boolean> {
    if (this.urlIfReady(source)?.startsWith('blob:')) return true
    return this.requestFromWorker('holds', toAbsoluteUrl(source)).then(
      (isHeld) => isHeld === true,
      () => false,
    )
  }

  async file(source: string): Promise<Blob> {
    return isLocalFile(source) ? localFiles.file(source) : this.fetch(toAbsoluteUrl(source))
  }

  /** One that nobody has asked for: `signal` stops it on its way when the line is wanted for something else. */
  fetchVideo(source: string, signal: AbortSignal): Promise<Blob> {
    return this.fetch(toAbsoluteUrl(source), true, signal)
  }

  /** What is here is no good: the next one to ask gets the file from the network. */
  async invalidate(source: string): Promise<void> {
    if (!source) return
    const address = toAbsoluteUrl(source)
    this.urls.delete(address)
    this.resolvedUrls.delete(address)
    this.damagedUrls.add(address)
    await this.requestFromWorker('forget', address).catch(() => {})
  }

  /** Makes room on a phone that is full: everything can come again. The app is to start anew after it. */
  async clear(): Promise<void> {
    await this.requestFromWorker('clear', '').catch(() => {})
  }

  /** Lets go of the files for good, so that they can be deleted. */
  close(): void {
    this.worker?.terminate()
    this.worker = undefined
    this.isWorkerUnavailable = true
  }

  private async fetch(address: string, isPicture = false, signal?: AbortSignal): Promise<Blob> {
    const file = await this.requestFromWorker('file', address, isPicture, signal).catch((error) => {
      if (!this.isWorkerUnavailable) throw error
      const cache = this.cacheModeFor(address)
      return fetchFile(address, { cache, signal, ...(isPicture && { maxBytes: maxCachedFileBytes }) })
    })
    this.damagedUrls.delete(address)
    return file as Blob
  }

  /** The browser has a cache of its own, which may hold the same damaged file. */
  private cacheModeFor(address: string): RequestCache {
    return this.damagedUrls.has(address) ? 'reload' : 'default'
  }

  private async createUrl(address: string): Promise<string> {
    if (/^(blob|data):/.test(address)) return address
    try {
      return URL.createObjectURL(await this.fetch(address, true))
    } catch (error) {
      // Some hosts let their pictures be shown but not read.
      if (error instanceof FileTooLargeError || new URL(address).origin === location.origin) throw error
      return new Promise((resolve, reject) => {
        const image = new Image()
        image.onload = () => resolve(address)
        image.onerror = () => reject(error)
        image.src = address
      })
    }
  }

  private requestFromWorker(
    action: CacheRequest['action'],
    address: string,
    isPicture = false,
    signal?: AbortSignal,
  ): Promise<CacheReply['result']> {
    return new Promise((resolve, reject) => {
      const worker = this.startWorker()
      if (!worker) return reject(new Error('This browser keeps no files'))
      const isWatched = this.progressListeners.has(address)
      const cache = this.cacheModeFor(address)
      const request: CacheRequest = { id: this.nextId++, action, address, isPicture, isWatched, cache }
      this.pendingRequests.set(request.id, ({ progress, result, error, isTooLarge }) => {
        if (progress !== undefined) return this.progressListeners.get(address)?.(progress)
        this.pendingRequests.delete(request.id)
        if (error) reject(isTooLarge ? new FileTooLargeError(error) : new Error(error))
        else resolve(result)
      })
      worker.postMessage(request)
      signal?.addEventListener('abort', () => worker.postMessage({ ...request, action: 'stop' }))
    })
  }

  private startWorker(): Worker | undefined {
    if (this.worker || this.isWorkerUnavailable) return this.worker
    try {
      this.worker = new Worker(new URL('./cache/worker.ts', import.meta.url), { type: 'module' })
    } catch {
      this.isWorkerUnavailable = true
      return undefined
    }
    this.worker.onmessage = ({ data }: MessageEvent<CacheReply>) => this.pendingRequests.get(data.id)?.(data)
    this.worker.onerror = () => {
      this.isWorkerUnavailable = true
      this.worker = undefined
      for (const [id, answer] of this.pendingRequests) answer({ id, error: 'The file cache has stopped' })
    }
    new BroadcastChannel(invalidationChannel).onmessage = ({ data }: MessageEvent<string[]>) => {
      for (const address of data) {
        this.urls.delete(address)
        this.resolvedUrls.delete(address)
      }
    }
    return this.worker
  }
}

function toAbsoluteUrl(source: string): string {
  if (!source) throw new Error('A file without an address')
  return new URL(source, location.href).href
}

export const fileCache = new FileCache()
