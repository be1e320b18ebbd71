import type { AppStarted } from './worker'

/**
 * Lets the app open without a network, and brings new versions, which the next start shows. Call it when the first
 * screen stands: it fetches whatever of the app is not on the phone yet. Without it the app only needs a network.
 */
export async function registerServiceWorker(language: () => string): Promise<void> {
  if (!('serviceWorker' in navigator) || import.meta.env.DEV) return
  const script = document.querySelector<HTMLScriptElement>('script[type=module][src]')?.src ?? ''
  const tell = async () => {
    const registration = await navigator.serviceWorker.register('/sw.js', { updateViaCache: 'none' })
    const started: AppStarted = { language: language(), script }
    const worker = registration.active ?? registration.waiting ?? registration.installing
    worker?.postMessage(started)
    if (registration.active) await registration.update()
  }
  const tryToTell = () => tell().catch((error) => console.warn('The app is not kept for offline use:', error))
  // An app can stay open for days, and its first attempt may have met a bad network.
  addEventListener('online', tryToTell)
  document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && tryToTell())
  await tryToTell()
}
