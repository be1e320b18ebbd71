import { isWebKitUserAgent } from '../device/isWebKitUserAgent'

const minVisibleMs = 30_000

/**
 * Closes a notification, in Safari only after 30 seconds: before that, it may count as a push message that showed
 * nothing. If Safari stops the worker earlier, the next message or opening the conversation closes the notification.
 */
export function closeNotification(notification: Notification): void {
  const { at = 0 } = notification.data ?? {}
  const remainingMs = isWebKitUserAgent(navigator.userAgent) ? at + minVisibleMs - Date.now() : 0
  if (remainingMs > 0) setTimeout(() => notification.close(), remainingMs)
  else notification.close()
}
