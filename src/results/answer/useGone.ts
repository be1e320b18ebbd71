import { useState } from 'react'
import { useRetryOnline } from '../../ui/widgets/useRetryOnline'

/** The addresses of pictures that could not be had. When the phone is connected anew, they get another chance. */
export function useGone(): [gone: readonly string[], add: (url: string) => void] {
  const [gone, setGone] = useState<readonly string[]>([])
  useRetryOnline(gone.length > 0 ? () => setGone([]) : undefined)
  return [gone, (url) => setGone((gone) => [...gone, url])]
}
