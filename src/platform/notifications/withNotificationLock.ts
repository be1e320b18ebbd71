/** In ms. Loading the image of one notification may take long, and must not hold up the others. */
const lockTimeout = 3000

/**
 * Reads or shows notifications under a lock that all tabs and the service worker share. If `getNotifications` runs
 * while one is being shown, Chromium loses track of it: the notification can't be closed any more, and tapping it does
 * nothing.
 */
export async function withNotificationLock(callback: () => Promise<void>): Promise<void> {
  let work: Promise<void> | undefined
  const runOnce = () => {
    work ??= callback()
    return work
  }
  const signal = AbortSignal.timeout(lockTimeout)
  await navigator.locks.request('zorvi-notifications', { signal }, runOnce).catch(() => {})
  // After a timeout, go ahead without the lock.
  await runOnce()
}
