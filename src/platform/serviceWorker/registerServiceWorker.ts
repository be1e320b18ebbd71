import type { AppStarted } from './worker'

/**
 * Makes the app work offline, and downloads new versions for the next start. Call this after the first screen has
 * rendered, because it downloads the rest of the app. If it fails, the app still works online.
 */
export async function registerServiceWorker(language: () => string): Promise<void> {
  if (!('serviceWorker' in navigator) || import.meta.env.DEV) return
  const script = document.querySelector<HTMLScriptElement>('script[type=module][src]')?.src ?? ''
  const register = async () => {
    const registration = await navigator.serviceWorker.register('/sw.js', { updateViaCache: 'none' })
    const started: AppStarted = { language: language(), script }
    const worker = registration.active ?? registration.waiting ?? registration.installing
    worker?.postMessage(started)
    if (registration.active) await registration.update()
  }
  const tryToRegister = () =>
    register().catch((error) => console.warn('The app is not available offline:', error))
  // Repeat this: the app can stay open for days, and the first attempt may have failed on a bad network.
  addEventListener('online', tryToRegister)
  document.addEventListener(
    'visibilitychange',
    () => document.visibilityState === 'visible' && tryToRegister(),
  )
  await tryToRegister()
}
