import { withTimeout } from '../../withTimeout'
import { OpfsFolder } from '../OpfsFolder'
import { CachedFiles } from './CachedFiles'
import type { CacheIndex } from './CacheIndex'
import { FileTooLargeError } from './fetchFile'
import { openIndex } from './openIndex'
import { type CacheReply, type CacheRequest, invalidationChannel } from './protocol'

const folder = new OpfsFolder('cache')
const invalidations = new BroadcastChannel(invalidationChannel)
let index: Promise<CacheIndex | undefined> | undefined

/** Another tab may have the index for hours: nothing waits for it longer than an old page needs to go. */
function acquireIndex(): Promise<CacheIndex | undefined> {
  index ??= openIndex(folder).catch((error) => {
    console.warn('Downloaded files are not kept:', error)
    return undefined
  })
  return withTimeout(5000, index)
}

const cachedFiles = new CachedFiles(folder, acquireIndex, (addresses) => invalidations.postMessage(addresses))

/** Downloads that may be stopped, by the number of their request. */
const activeDownloads = new Map<number, AbortController>()

const actions = {
  file: async (
    { id, address, cache, isPicture }: CacheRequest,
    onProgress?: (fraction: number) => void,
  ): Promise<Blob> => {
    const download = new AbortController()
    activeDownloads.set(id, download)
    try {
      return await cachedFiles.file(address, {
        onProgress,
        cache,
        onlyIfCacheable: isPicture,
        signal: download.signal,
      })
    } finally {
      activeDownloads.delete(id)
    }
  },
  holds: async ({ address }: CacheRequest) => (await cachedFiles.getCached(address)) !== undefined,
  forget: ({ address }: CacheRequest) => cachedFiles.remove(address),
  // On a phone that is full, the index can't even be opened. What it still names goes first later on.
  clear: () => folder.clear(),
}

self.addEventListener('message', async ({ data }: MessageEvent<CacheRequest>) => {
  if (data.action === 'stop') return activeDownloads.get(data.id)?.abort()
  const reply: CacheReply = { id: data.id }
  const tell = (progress: number) => self.postMessage({ id: data.id, progress } satisfies CacheReply)
  try {
    reply.result = (await actions[data.action](data, data.isWatched ? tell : undefined)) ?? true
  } catch (error) {
    reply.error = String(error)
    reply.isTooLarge = error instanceof FileTooLargeError
  }
  self.postMessage(reply)
})
