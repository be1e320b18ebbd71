import { withTimeout } from '../../../platform/withTimeout'
import { NetImagePreload } from '../../../ui/media/download/NetImagePreload'

/** So long one picture may keep the next one waiting. */
const imageTimeout = 3000

/**
 * The first of the addresses, one after the other, that is a picture. When none has come in its time, `onLate` is told,
 * and the first that still comes is taken.
 */
export async function findValidImage(
  urls: readonly string[],
  signal: AbortSignal,
  onLate: () => void,
  preload = NetImagePreload.checkAndPreload,
): Promise<string | undefined> {
  const late: [url: string, loading: Promise<boolean>][] = []
  for (const url of urls) {
    if (signal.aborted) return undefined
    if (!/^https?:\/\//i.test(url)) continue
    const loading = preload(url)
    const isPicture = await withTimeout(imageTimeout, loading)
    if (isPicture) return url
    if (isPicture === undefined) late.push([url, loading])
  }
  if (late.length > 0) onLate()
  const coming = late.map(([url, loading]) =>
    loading.then((isPicture) => (isPicture ? url : Promise.reject(new Error('This is not a picture')))),
  )
  return Promise.any(coming).catch(() => undefined)
}
