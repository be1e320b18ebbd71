import { getWebStorage } from './storage/getWebStorage'

/** Runs `work` under a lock that all tabs share. Without lock support, or if site data is blocked, just runs it. */
export async function withCrossTabLock<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = getWebStorage('localStorage') && navigator.locks
  return locks ? locks.request(name, work) : work()
}
