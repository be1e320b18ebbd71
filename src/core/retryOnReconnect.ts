import { eventBus } from './EventBus'
import { GroupNotificationInitEvent } from './events/GroupNotificationInitEvent'
import { isOnline, NetworkStatusEvent } from './events/NetworkStatusEvent'

/** Phones may report a connection this long before it works, in ms. */
const reconnectRetryDelay = 3000
let lastReconnectAt = Number.NEGATIVE_INFINITY

/**
 * For retries: calls back when the phone goes online, again 3 s later, and when the messaging service is connected,
 * because phones often report a connection too early or all the time. Returns an unsubscribe function.
 */
export function retryOnReconnect(callback: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Also runs on subscription, for requests that failed right after the phone went online. */
  const scheduleRetry = () => {
    const delay = lastReconnectAt + reconnectRetryDelay - performance.now()
    if (delay > 0) timer = setTimeout(callback, delay)
  }
  scheduleRetry()
  const unsubscribers = [
    eventBus.on(GroupNotificationInitEvent, callback),
    eventBus.on(NetworkStatusEvent, ({ results }) => {
      if (!isOnline(results)) return
      clearTimeout(timer)
      lastReconnectAt = performance.now()
      scheduleRetry()
      callback()
    }),
  ]
  return () => {
    clearTimeout(timer)
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}
