/**
 * Asks the browser not to evict the app's data, such as unsent messages, when the disk is full. Only does so if the app
 * is installed or may show notifications, because the browser then agrees without prompting the user.
 */
export function requestPersistentStorage(): void {
  const isInstalled = matchMedia('(display-mode: standalone)').matches
  const mayNotify = globalThis.Notification?.permission === 'granted'
  if (isInstalled || mayNotify) navigator.storage?.persist().catch(() => {})
}
