import { isSafari } from '../device/isSafari'

/** In milliseconds. */
const minVisibleMs = 30_000

/**
 * Takes a notification away. To Safari, a push message whose notification goes sooner may have shown nothing. It also stops
 * a worker without a page long before that: what is left goes with the next message then, or when the conversation is opened.
 */
export function closeNotification(notification: Notification): void {
  const { at = 0 } = notification.data ?? {}
  const left = isSafari(navigator.userAgent) ? at + minVisibleMs - Date.now() : 0
  if (left > 0) setTimeout(() => notification.close(), left)
  else notification.close()
}
