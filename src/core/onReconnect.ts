import { eventBus } from './EventBus'
import { GroupNotificationInitEvent } from './events/GroupNotificationInitEvent'
import { isOnline, NetworkStatusEvent } from './events/NetworkStatusEvent'

/** So long a phone may call itself connected before it is, in milliseconds. */
const reconnectRetryDelay = 3000
let lastReconnectAt = Number.NEGATIVE_INFINITY

/**
 * For what has failed without a network: calls back each time that the phone gets a connection, and again a moment later
 * and when the messaging service is reached, for a phone often calls itself connected too early, or all the time. Returns
 * the way to stop.
 */
export function onReconnect(callback: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Also for what fails in that moment. */
  const repeat = () => {
    const wait = lastReconnectAt + reconnectRetryDelay - performance.now()
    if (wait > 0) timer = setTimeout(callback, wait)
  }
  repeat()
  const ends = [
    eventBus.on(GroupNotificationInitEvent, callback),
    eventBus.on(NetworkStatusEvent, ({ results }) => {
      if (!isOnline(results)) return
      clearTimeout(timer)
      lastReconnectAt = performance.now()
      repeat()
      callback()
    }),
  ]
  return () => {
    clearTimeout(timer)
    for (const end of ends) end()
  }
}
