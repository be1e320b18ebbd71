/** In milliseconds: the picture of one notification may take its time, and the others don't wait for it any longer. */
const lockTimeout = 3000

/**
 * What asks for notifications and what shows them, one at a time in all tabs and the service worker. Chromium forgets a
 * notification when it is asked while it is about to show it: nobody could take it away then, and a tap on it did nothing.
 */
export async function withNotificationLock(act: () => Promise<void>): Promise<void> {
  let work: Promise<void> | undefined
  const begin = () => {
    work ??= act()
    return work
  }
  const signal = AbortSignal.timeout(lockTimeout)
  await navigator.locks.request('zorvi-notifications', { signal }, begin).catch(() => {})
  await begin()
}
