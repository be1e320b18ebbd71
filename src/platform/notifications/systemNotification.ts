import { closeNotification } from './closeNotification'
import { withNotificationLock } from './withNotificationLock'

export interface SystemNotification {
  /** One of a kind at a time: a later one takes the place of the earlier. */
  kind: string
  title: string
  text: string
}

/** Tells the user something while the app is out of sight; a tap on it leads back. Nothing where it isn't allowed. */
export async function showSystemNotification({ kind, title, text }: SystemNotification): Promise<void> {
  if (globalThis.Notification?.permission !== 'granted') return
  const registration = await navigator.serviceWorker?.getRegistration()
  if (!registration) return
  const options = { body: text, tag: kind, icon: '/icons/icon-192.png' }
  await withNotificationLock(() => registration.showNotification(title, options))
}

/** Takes it away, or, without one named, all that the app has shown. */
export async function removeSystemNotification(kind?: string): Promise<void> {
  const registration = await globalThis.navigator?.serviceWorker?.getRegistration()
  if (!registration) return
  await withNotificationLock(async () => {
    for (const notification of await registration.getNotifications({ tag: kind }))
      closeNotification(notification)
  })
}
