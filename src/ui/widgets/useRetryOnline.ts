import { useEffect, useRef } from 'react'
import { eventBus } from '../../core/EventBus'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'

/** Does it each time that the phone gets a connection; undefined while nothing has failed. */
export function useRetryOnline(retry: (() => void) | undefined): void {
  const latest = useRef(retry)
  latest.current = retry
  useEffect(
    () =>
      eventBus.on(NetworkStatusEvent, ({ results }) => {
        if (isOnline(results)) latest.current?.()
      }),
    [],
  )
}
