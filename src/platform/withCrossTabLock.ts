import { getWebStorage } from './storage/getWebStorage'

/** Runs the work while no other tab of the app is at the same. Where the browser can't see to that, it just runs. */
export async function withCrossTabLock<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = getWebStorage('localStorage') && navigator.locks
  return locks ? locks.request(name, work) : work()
}
