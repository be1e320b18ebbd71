import { eventBus } from './EventBus'
import { GroupNotificationInitEvent } from './events/GroupNotificationInitEvent'
import { isOnline, NetworkStatusEvent } from './events/NetworkStatusEvent'

/**
 * Calls back each time that the phone gets a connection, and again when the messaging service is reached: a phone often
 * calls itself connected too early, or all the time. Returns the way to stop.
 */
export function onNetworkBack(callback: () => void): () => void {
  const ends = [
    eventBus.on(GroupNotificationInitEvent, callback),
    eventBus.on(NetworkStatusEvent, ({ results }) => {
      if (isOnline(results)) callback()
    }),
  ]
  return () => {
    for (const end of ends) end()
  }
}
