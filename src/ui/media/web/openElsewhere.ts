import { Global } from '../../../core/environment/Global'
import { navigator } from '../../../core/navigator/Navigator'
import { isBackendPath } from '../../../platform/serviceWorker/backendPaths'

/** Deals with an address that is no page of the product. False when it is one: that belongs into the app. */
export function openElsewhere(address: string): boolean {
  if (address === `${Global.globalBaseUrl}/`) navigator.popToFirst()
  else if (isOwnPage(new URL(address))) return false
  else window.open(address, '_blank', 'noopener')
  return true
}

/** One that may act for the user. At the same origin lie the app itself and what people have uploaded: they may not. */
function isOwnPage({ origin, pathname, searchParams }: URL): boolean {
  if (origin !== location.origin || pathname.startsWith('/files/')) return false
  return isBackendPath(pathname) || searchParams.has('redirectType')
}
