import { fetchFile, largestKept, TooLarge } from './cache/fetchFile'
import { type CacheReply, type CacheRequest, goneChannel } from './cache/protocol'
import { isLocalFile, localFiles } from './localFiles'

/**
 * The pictures and files of the network that this phone has already fetched; shared by the whole app. The worker
 * that keeps them starts with the first one asked for. Without it, or without room, everything comes from the network.
 */
class FileCache {
  /** By address, as the next one. */
  private readonly urls = new Map<string, Promise<string>>()
  private readonly ready = new Map<string, string>()
  private readonly waiting = new Map<number, (reply: CacheReply) => void>()
  /** By address: whoever has asked last how far it is. */
  private readonly watching = new Map<string, (fraction: number) => void>()
  /** Addresses whose file was no good, until another one has come. */
  private readonly doubted = new Set<string>()
  private worker: Worker | undefined
  private isBroken = false
  private nextId = 1

  /**
   * An address that shows the file at once, from the cache or the network; rejects when neither has it. `onProgress`
   * hears from 0 to 1 how much has come, where that is known.
   */
  async url(source: string, onProgress?: (fraction: number) => void): Promise<string> {
    if (isLocalFile(source)) return localFiles.url(source)
    const address = absolute(source)
    if (onProgress) this.watching.set(address, onProgress)
    let url = this.urls.get(address)
    if (!url) {
      url = this.open(address)
      this.urls.set(address, url)
      url.then(
        (shown) => this.ready.set(address, shown),
        // One that was too large would be so again.
        (error) => error instanceof TooLarge || this.urls.delete(address),
      )
    }
    if (onProgress) url.finally(() => this.watching.delete(address)).catch(() => {})
    return url
  }

  /** What `url` has resolved to, for a view that must not blink when it comes back. */
  readyUrl(source: string): string | undefined {
    if (isLocalFile(source)) return localFiles.readyUrl(source)
    return URL.canParse(source, location.href) ? this.ready.get(absolute(source)) : undefined
  }

  /** False when it can't be had now. */
  preload(address: string): Promise<boolean> {
    return this.url(address).then(
      () => true,
      () => false,
    )
  }

  /** True when it is here without the network. */
  async holds(source: string): Promise<boolean> {
    if (this.readyUrl(source)?.startsWith('blob:')) return true
    return this.ask('holds', absolute(source)).then(
      (isHeld) => isHeld === true,
      () => false,
    )
  }

  async file(source: string): Promise<Blob> {
    return isLocalFile(source) ? localFiles.file(source) : this.fetch(absolute(source))
  }

  /** One that nobody has asked for: `signal` stops it on its way when the line is wanted for something else. */
  film(source: string, signal: AbortSignal): Promise<Blob> {
    return this.fetch(absolute(source), true, signal)
  }

  /** What is here is no good: the next one to ask gets the file from the network. */
  async forget(source: string): Promise<void> {
    if (!source) return
    const address = absolute(source)
    this.urls.delete(address)
    this.ready.delete(address)
    this.doubted.add(address)
    await this.ask('forget', address).catch(() => {})
  }

  /** Makes room on a phone that is full: everything can come again. The app is to start anew after it. */
  async clear(): Promise<void> {
    await this.ask('clear', '').catch(() => {})
  }

  /** Lets go of the files for good, so that they can be deleted. */
  close(): void {
    this.worker?.terminate()
    this.worker = undefined
    this.isBroken = true
  }

  private async fetch(address: string, isPicture = false, signal?: AbortSignal): Promise<Blob> {
    const file = await this.ask('file', address, isPicture, signal).catch((error) => {
      if (!this.isBroken) throw error
      const cache = this.cacheFor(address)
      return fetchFile(address, { cache, signal, ...(isPicture && { most: largestKept }) })
    })
    this.doubted.delete(address)
    return file as Blob
  }

  /** The browser has a cache of its own, which may hold the same damaged file. */
  private cacheFor(address: string): RequestCache {
    return this.doubted.has(address) ? 'reload' : 'default'
  }

  private async open(address: string): Promise<string> {
    if (/^(blob|data):/.test(address)) return address
    try {
      return URL.createObjectURL(await this.fetch(address, true))
    } catch (error) {
      // Some hosts let their pictures be shown but not read.
      if (error instanceof TooLarge || new URL(address).origin === location.origin) throw error
      return new Promise((resolve, reject) => {
        const image = new Image()
        image.onload = () => resolve(address)
        image.onerror = () => reject(error)
        image.src = address
      })
    }
  }

  private ask(
    action: CacheRequest['action'],
    address: string,
    isPicture = false,
    signal?: AbortSignal,
  ): Promise<CacheReply['result']> {
    return new Promise((resolve, reject) => {
      const worker = this.start()
      if (!worker) return reject(new Error('This browser keeps no files'))
      const isWatched = this.watching.has(address)
      const cache = this.cacheFor(address)
      const request: CacheRequest = { id: this.nextId++, action, address, isPicture, isWatched, cache }
      this.waiting.set(request.id, ({ progress, result, error, isTooLarge }) => {
        if (progress !== undefined) return this.watching.get(address)?.(progress)
        this.waiting.delete(request.id)
        if (error) reject(isTooLarge ? new TooLarge(error) : new Error(error))
        else resolve(result)
      })
      worker.postMessage(request)
      signal?.addEventListener('abort', () => worker.postMessage({ ...request, action: 'stop' }))
    })
  }

  private start(): Worker | undefined {
    if (this.worker || this.isBroken) return this.worker
    try {
      this.worker = new Worker(new URL('./cache/worker.ts', import.meta.url), { type: 'module' })
    } catch {
      this.isBroken = true
      return undefined
    }
    this.worker.onmessage = ({ data }: MessageEvent<CacheReply>) => this.waiting.get(data.id)?.(data)
    this.worker.onerror = () => {
      this.isBroken = true
      this.worker = undefined
      for (const [id, answer] of this.waiting) answer({ id, error: 'The file cache has stopped' })
    }
    new BroadcastChannel(goneChannel).onmessage = ({ data }: MessageEvent<string[]>) => {
      for (const address of data) {
        this.urls.delete(address)
        this.ready.delete(address)
      }
    }
    return this.worker
  }
}

function absolute(source: string): string {
  if (!source) throw new Error('A file without an address')
  return new URL(source, location.href).href
}

export const fileCache = new FileCache()
