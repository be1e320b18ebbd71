import { isBackendPath } from '../../../platform/serviceWorker/backendPaths'

/**
 * A page of the product, which may act for the user. At the same origin lie the app itself and what people have
 * uploaded: they may not.
 */
export function isFirstPartyPage(address: string): boolean {
  const { origin, pathname, searchParams } = new URL(address)
  if (origin !== location.origin || pathname.startsWith('/files/')) return false
  return isBackendPath(pathname) || searchParams.has('redirectType')
}
