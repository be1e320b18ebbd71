/**
 * Asks the browser not to throw away what isn't sent yet when the phone runs out of room. It allows that without a
 * question to an app that is installed or may notify.
 */
export function requestPersistentStorage(): void {
  const isInstalled = matchMedia('(display-mode: standalone)').matches
  const mayNotify = globalThis.Notification?.permission === 'granted'
  if (isInstalled || mayNotify) navigator.storage?.persist().catch(() => {})
}
