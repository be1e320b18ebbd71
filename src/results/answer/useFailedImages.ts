import { useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'

/** URLs of images that failed to load. When the connection is back, removes those that can be loaded. */
export function useFailedImages(): [failedUrls: readonly string[], addFailedUrl: (url: string) => void] {
  const [failedUrls, setFailedUrls] = useState<readonly string[]>([])
  const retry = async (url: string) => {
    if (await canLoadImage(url)) setFailedUrls((urls) => urls.filter((other) => other !== url))
  }
  useRetryWhenOnline(failedUrls.length > 0 ? () => failedUrls.forEach(retry) : undefined)
  return [failedUrls, (url) => setFailedUrls((urls) => [...urls, url])]
}

/** Decodes the image, because some hosts and captive portals respond with an HTML page instead. */
async function canLoadImage(url: string): Promise<boolean> {
  const source = await fileCache.url(url).catch(() => undefined)
  if (!source) return false
  try {
    const image = new Image()
    image.src = source
    await image.decode()
    return true
  } catch {
    // Otherwise, the next attempt would get the same response from the cache.
    await fileCache.invalidate(url)
    return false
  }
}
