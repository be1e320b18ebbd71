import { useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useRetryOnline } from '../../ui/widgets/useRetryOnline'

/** The addresses of pictures that could not be had. When the phone is connected anew, those come back that are there. */
export function useGone(): [gone: readonly string[], add: (url: string) => void] {
  const [gone, setGone] = useState<readonly string[]>([])
  const putBack = async (url: string) => {
    if (await isPicture(url)) setGone((gone) => gone.filter((other) => other !== url))
  }
  useRetryOnline(gone.length > 0 ? () => gone.forEach(putBack) : undefined)
  return [gone, (url) => setGone((gone) => [...gone, url])]
}

/** Some hosts send a page in place of what they no longer have. */
async function isPicture(url: string): Promise<boolean> {
  try {
    const image = new Image()
    image.src = await fileCache.url(url)
    await image.decode()
    return true
  } catch {
    return false
  }
}
