import { FileTooLargeError, fetchBlob, maxCachedFileBytes } from './cache/fetchBlob'
import { type CacheReply, type CacheRequest, fileInvalidationChannel } from './cache/protocol'
import { isLocalFile, localFiles } from './localFiles'

/**
 * Downloads images and other files, and caches them on disk. A worker does that, which starts with the first request.
 * Without the worker, or if the disk is full, everything comes from the network.
 */
class FileCache {
  /** Results of `url`, by source URL. */
  private readonly urls = new Map<string, Promise<string>>()
  private readonly resolvedUrls = new Map<string, string>()
  private readonly pendingRequests = new Map<number, (reply: CacheReply) => void>()
  /** The latest listener of each download, by source URL. */
  private readonly progressListeners = new Map<string, (fraction: number) => void>()
  /** Source URLs whose cached file was damaged, until they are downloaded again. */
  private readonly damagedUrls = new Set<string>()
  private worker: Worker | undefined
  private isWorkerUnavailable = false
  private nextId = 1

  /**
   * Loads the file from the cache or the network, and resolves to a URL that shows it without delay. `onProgress` gets
   * the downloaded fraction, from 0 to 1, if the size is known.
   */
  async url(source: string, onProgress?: (fraction: number) => void): Promise<string> {
    if (isLocalFile(source)) return localFiles.url(source)
    const sourceUrl = toAbsoluteUrl(source)
    if (onProgress) this.progressListeners.set(sourceUrl, onProgress)
    let url = this.urls.get(sourceUrl)
    if (!url) {
      url = this.createUrl(sourceUrl)
      this.urls.set(sourceUrl, url)
      url.then(
        (resolvedUrl) => this.resolvedUrls.set(sourceUrl, resolvedUrl),
        (error) => {
          // Don't retry files that are too large.
          if (!(error instanceof FileTooLargeError)) this.urls.delete(sourceUrl)
        },
      )
    }
    if (onProgress) url.finally(() => this.progressListeners.delete(sourceUrl)).catch(() => {})
    return url
  }

  /** The result of an earlier call of `url`. Keeps images from flickering when their view is mounted again. */
  urlIfReady(source: string): string | undefined {
    if (isLocalFile(source)) return localFiles.urlIfReady(source)
    return URL.canParse(source, location.href) ? this.resolvedUrls.get(toAbsoluteUrl(source)) : undefined
  }

  /** Resolves to false if the file can't be loaded. */
  preload(sourceUrl: string): Promise<boolean> {
    return this.url(sourceUrl).then(
      () => true,
      () => false,
    )
  }

  /** Whether the file can be loaded without the network. */
  async isCached(source: string): Promise<boolean> {
    const isInMemory = this.urlIfReady(source)?.startsWith('blob:')
    if (isInMemory) return true
    return this.requestFromWorker('holds', toAbsoluteUrl(source)).then(
      (isHeld) => isHeld === true,
      () => false,
    )
  }

  async file(source: string): Promise<Blob> {
    return isLocalFile(source) ? localFiles.file(source) : this.fetch(toAbsoluteUrl(source))
  }

  /** Loads a decorative video. `signal` cancels the download when the bandwidth is needed for something else. */
  fetchSmallVideo(source: string, signal: AbortSignal): Promise<Blob> {
    return this.fetch(toAbsoluteUrl(source), true, signal)
  }

  /** Drops a damaged file, so that the next request downloads it again. */
  async invalidate(source: string): Promise<void> {
    if (!source) return
    const sourceUrl = toAbsoluteUrl(source)
    this.urls.delete(sourceUrl)
    this.resolvedUrls.delete(sourceUrl)
    this.damagedUrls.add(sourceUrl)
    await this.requestFromWorker('forget', sourceUrl).catch(() => {})
  }

  /** Deletes all cached files to free disk space. Restart the app afterwards. */
  async clear(): Promise<void> {
    await this.requestFromWorker('clear', '').catch(() => {})
  }

  /** Stops the worker for good, so that the files it holds open can be deleted. */
  close(): void {
    this.worker?.terminate()
    this.worker = undefined
    this.isWorkerUnavailable = true
  }

  /** Gets the file from the worker, or directly from the network if the worker is unavailable. */
  private async fetch(sourceUrl: string, onlyIfCacheable = false, signal?: AbortSignal): Promise<Blob> {
    const file = await this.requestFromWorker('file', sourceUrl, onlyIfCacheable, signal).catch((error) => {
      if (!this.isWorkerUnavailable) throw error
      const cache = this.cacheModeFor(sourceUrl)
      return fetchBlob(sourceUrl, { cache, signal, ...(onlyIfCacheable && { maxBytes: maxCachedFileBytes }) })
    })
    this.damagedUrls.delete(sourceUrl)
    return file as Blob
  }

  /** Bypasses the browser's HTTP cache for damaged files, because it may hold the same ones. */
  private cacheModeFor(sourceUrl: string): RequestCache {
    return this.damagedUrls.has(sourceUrl) ? 'reload' : 'default'
  }

  private async createUrl(sourceUrl: string): Promise<string> {
    if (/^(blob|data):/.test(sourceUrl)) return sourceUrl
    try {
      return URL.createObjectURL(await this.fetch(sourceUrl, true))
    } catch (error) {
      // Images from hosts without CORS can be shown, but not read.
      const isSameOrigin = new URL(sourceUrl).origin === location.origin
      if (error instanceof FileTooLargeError || isSameOrigin) throw error
      return new Promise((resolve, reject) => {
        const image = new Image()
        image.onload = () => resolve(sourceUrl)
        image.onerror = () => reject(error)
        image.src = sourceUrl
      })
    }
  }

  private requestFromWorker(
    action: CacheRequest['action'],
    sourceUrl: string,
    onlyIfCacheable = false,
    signal?: AbortSignal,
  ): Promise<CacheReply['result']> {
    return new Promise((resolve, reject) => {
      const worker = this.getOrStartWorker()
      if (!worker) return reject(new Error('The file cache is not available'))
      const reportsProgress = this.progressListeners.has(sourceUrl)
      const cache = this.cacheModeFor(sourceUrl)
      const request: CacheRequest = {
        id: this.nextId++,
        action,
        url: sourceUrl,
        onlyIfCacheable,
        reportsProgress,
        cache,
      }
      this.pendingRequests.set(request.id, ({ progress, result, error, isTooLarge }) => {
        if (progress !== undefined) return this.progressListeners.get(sourceUrl)?.(progress)
        this.pendingRequests.delete(request.id)
        if (error) reject(isTooLarge ? new FileTooLargeError(error) : new Error(error))
        else resolve(result)
      })
      worker.postMessage(request)
      signal?.addEventListener('abort', () => worker.postMessage({ ...request, action: 'stop' }))
    })
  }

  private getOrStartWorker(): Worker | undefined {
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
      for (const [id, settle] of this.pendingRequests) settle({ id, error: 'The file cache has stopped' })
    }
    new BroadcastChannel(fileInvalidationChannel).onmessage = ({ data }: MessageEvent<string[]>) => {
      for (const sourceUrl of data) {
        this.urls.delete(sourceUrl)
        this.resolvedUrls.delete(sourceUrl)
      }
    }
    return this.worker
  }
}

function toAbsoluteUrl(source: string): string {
  if (!source) throw new Error('The file has no URL')
  return new URL(source, location.href).href
}

export const fileCache = new FileCache()
