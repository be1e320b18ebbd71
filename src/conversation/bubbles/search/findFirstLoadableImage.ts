import { withTimeout } from '../../../platform/withTimeout'
import { NetImagePreload } from '../../../ui/media/download/NetImagePreload'

/** How long to wait for an image before trying the next one, in ms. */
const imageTimeout = 3000

/**
 * Tries one URL after the other and returns the first that is an image. If none loads in time, calls `onLate` and
 * returns the first that still loads.
 */
export async function findFirstLoadableImage(
  urls: readonly string[],
  signal: AbortSignal,
  onLate: () => void,
  preload = NetImagePreload.checkAndPreload,
): Promise<string | undefined> {
  const lateImages: [url: string, loading: Promise<boolean>][] = []
  for (const url of urls) {
    if (signal.aborted) return undefined
    if (!/^https?:\/\//i.test(url)) continue
    const loading = preload(url)
    const isImage = await withTimeout(imageTimeout, loading)
    if (isImage) return url
    if (isImage === undefined) lateImages.push([url, loading])
  }
  if (lateImages.length > 0) onLate()
  const lateResults = lateImages.map(([url, loading]) =>
    loading.then((isImage) => (isImage ? url : Promise.reject(new Error('Not an image')))),
  )
  return Promise.any(lateResults).catch(() => undefined)
}
