import { siteStorage } from './storage/siteStorage'

/** Runs the work while no other tab of the app is at the same. Where the browser can't see to that, it just runs. */
export async function oneTabAtATime<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = siteStorage('localStorage') && navigator.locks
  return locks ? locks.request(name, work) : work()
}
