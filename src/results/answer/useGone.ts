import { useEffect, useState } from 'react'
import { eventBus } from '../../core/EventBus'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'

/** The addresses of pictures that could not be had. When the phone is connected anew, they get another chance. */
export function useGone(): [gone: readonly string[], add: (url: string) => void] {
  const [gone, setGone] = useState<readonly string[]>([])
  const isWhole = gone.length === 0
  useEffect(() => {
    if (isWhole) return
    return eventBus.on(NetworkStatusEvent, ({ results }) => {
      if (isOnline(results)) setGone([])
    })
  }, [isWhole])
  return [gone, (url) => setGone((gone) => [...gone, url])]
}
