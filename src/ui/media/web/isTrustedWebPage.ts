import { isBackendPath } from '../../../platform/serviceWorker/backendPaths'

/**
 * True for Zorvi's own web pages, which may act for the signed-in user. The app itself and uploaded files have the
 * same origin, but don't count.
 */
export function isTrustedWebPage(url: string): boolean {
  const { origin, pathname, searchParams } = new URL(url)
  if (origin !== location.origin || pathname.startsWith('/files/')) return false
  return isBackendPath(pathname) || searchParams.has('redirectType')
}
