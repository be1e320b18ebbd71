import { within } from '../../within'
import { OriginFolder } from '../OriginFolder'
import { CachedFiles } from './CachedFiles'
import type { CacheIndex } from './CacheIndex'
import { TooLarge } from './fetchFile'
import { openIndex } from './openIndex'
import { type CacheReply, type CacheRequest, goneChannel } from './protocol'

const folder = new OriginFolder('cache')
const gone = new BroadcastChannel(goneChannel)
let index: Promise<CacheIndex | undefined> | undefined

/** Another tab may have the index for hours: nothing waits for it longer than an old page needs to go. */
function ownIndex(): Promise<CacheIndex | undefined> {
  index ??= openIndex(folder).catch((error) => {
    console.warn('Downloaded files are not kept:', error)
    return undefined
  })
  return within(5000, index)
}

const cached = new CachedFiles(folder, ownIndex, (addresses) => gone.postMessage(addresses))

/** Downloads that may be stopped, by the number of their request. */
const running = new Map<number, AbortController>()

const actions = {
  file: async (
    { id, address, cache, isPicture }: CacheRequest,
    onProgress?: (fraction: number) => void,
  ): Promise<Blob> => {
    const download = new AbortController()
    running.set(id, download)
    try {
      return await cached.file(address, { onProgress, cache, isPicture, signal: download.signal })
    } finally {
      running.delete(id)
    }
  },
  holds: async ({ address }: CacheRequest) => (await cached.kept(address)) !== undefined,
  forget: ({ address }: CacheRequest) => cached.forget(address),
  // On a phone that is full, the index can't even be opened. What it still names goes first later on.
  clear: () => folder.clear(),
}

self.addEventListener('message', async ({ data }: MessageEvent<CacheRequest>) => {
  if (data.action === 'stop') return running.get(data.id)?.abort()
  const reply: CacheReply = { id: data.id }
  const tell = (progress: number) => self.postMessage({ id: data.id, progress } satisfies CacheReply)
  try {
    reply.result = (await actions[data.action](data, data.isWatched ? tell : undefined)) ?? true
  } catch (error) {
    reply.error = String(error)
    reply.isTooLarge = error instanceof TooLarge
  }
  self.postMessage(reply)
})
