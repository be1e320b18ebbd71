import { useEffect, useRef } from 'react'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'

/**
 * Does it each time that the phone gets a connection, and again when the messaging service is reached: a phone often
 * calls itself connected too early, or all the time. Undefined while nothing has failed.
 */
export function useRetryOnline(retry: (() => void) | undefined): void {
  const latest = useRef(retry)
  latest.current = retry
  const isWanted = retry !== undefined
  useEffect(() => {
    if (!isWanted) return
    const ends = [
      eventBus.on(GroupNotificationInitEvent, () => latest.current?.()),
      eventBus.on(NetworkStatusEvent, ({ results }) => {
        if (isOnline(results)) latest.current?.()
      }),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [isWanted])
}
