import { withTimeout } from '../../withTimeout'
import { OpfsFolder } from '../OpfsFolder'
import type { CacheIndex } from './CacheIndex'
import { DiskFileCache } from './DiskFileCache'
import { FileTooLargeError } from './fetchBlob'
import { openCacheIndexWhenUnlocked } from './openCacheIndexWhenUnlocked'
import { type CacheReply, type CacheRequest, fileInvalidationChannel } from './protocol'

const folder = new OpfsFolder('cache')
const invalidations = new BroadcastChannel(fileInvalidationChannel)
let index: Promise<CacheIndex | undefined> | undefined

/**
 * After a reload, the old page releases the index within this time. Don't wait longer, because another open tab may
 * hold it for hours.
 */
const indexTimeout = 5000

function acquireIndex(): Promise<CacheIndex | undefined> {
  index ??= openCacheIndexWhenUnlocked(folder).catch((error) => {
    console.warn('Downloaded files are not cached:', error)
    return undefined
  })
  return withTimeout(indexTimeout, index)
}

const cachedFiles = new DiskFileCache(folder, acquireIndex, (urls) => invalidations.postMessage(urls))

/** Downloads that can be canceled, by request id. */
const activeDownloads = new Map<number, AbortController>()

const actions = {
  file: async (
    { id, url, cache, onlyIfCacheable }: CacheRequest,
    onProgress?: (fraction: number) => void,
  ): Promise<Blob> => {
    const download = new AbortController()
    activeDownloads.set(id, download)
    try {
      return await cachedFiles.file(url, {
        onProgress,
        cache,
        onlyIfCacheable,
        signal: download.signal,
      })
    } finally {
      activeDownloads.delete(id)
    }
  },
  holds: async ({ url }: CacheRequest) => (await cachedFiles.getCached(url)) !== undefined,
  forget: ({ url }: CacheRequest) => cachedFiles.remove(url),
  // Leave the index alone: it can't even be opened on a full disk. Its outdated entries will be evicted first.
  clear: () => folder.clear(),
}

self.addEventListener('message', async ({ data }: MessageEvent<CacheRequest>) => {
  if (data.action === 'stop') return activeDownloads.get(data.id)?.abort()
  const reply: CacheReply = { id: data.id }
  const reportProgress = (progress: number) =>
    self.postMessage({ id: data.id, progress } satisfies CacheReply)
  try {
    reply.result =
      (await actions[data.action](data, data.reportsProgress ? reportProgress : undefined)) ?? true
  } catch (error) {
    reply.error = String(error)
    reply.isTooLarge = error instanceof FileTooLargeError
  }
  self.postMessage(reply)
})
