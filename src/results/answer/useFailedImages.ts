import { useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'

/** The addresses of pictures that could not be had. When the phone is connected anew, those come back that are there. */
export function useFailedImages(): [gone: readonly string[], add: (url: string) => void] {
  const [gone, setGone] = useState<readonly string[]>([])
  const putBack = async (url: string) => {
    if (await canLoadImage(url)) setGone((gone) => gone.filter((other) => other !== url))
  }
  useRetryWhenOnline(gone.length > 0 ? () => gone.forEach(putBack) : undefined)
  return [gone, (url) => setGone((gone) => [...gone, url])]
}

/** Some hosts send a page in place of what they no longer have, and so do some networks for a while. */
async function canLoadImage(url: string): Promise<boolean> {
  const source = await fileCache.url(url).catch(() => undefined)
  if (!source) return false
  try {
    const image = new Image()
    image.src = source
    await image.decode()
    return true
  } catch {
    // The next attempt would get the same.
    await fileCache.invalidate(url)
    return false
  }
}
