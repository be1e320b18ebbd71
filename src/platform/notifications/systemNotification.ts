import { closeNotification } from './closeNotification'
import { withNotificationLock } from './withNotificationLock'

export interface SystemNotification {
  /** A new notification replaces an earlier one of the same kind. */
  kind: string
  title: string
  text: string
}

/**
 * Notifies the user of an event while the app is hidden. A tap opens the app. Does nothing if notifications aren't
 * allowed.
 */
export async function showSystemNotification({ kind, title, text }: SystemNotification): Promise<void> {
  if (globalThis.Notification?.permission !== 'granted') return
  const registration = await navigator.serviceWorker?.getRegistration()
  if (!registration) return
  const options = { body: text, tag: kind, icon: '/icons/icon-192.png' }
  await withNotificationLock(() => registration.showNotification(title, options))
}

/** Closes notifications of this kind, or all notifications of the app if no kind is given. */
export async function removeSystemNotifications(kind?: string): Promise<void> {
  const registration = await globalThis.navigator?.serviceWorker?.getRegistration()
  if (!registration) return
  await withNotificationLock(async () => {
    for (const notification of await registration.getNotifications({ tag: kind }))
      closeNotification(notification)
  })
}
