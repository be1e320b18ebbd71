import { Global } from '../../../core/environment/Global'
import { navigator } from '../../../core/navigator/Navigator'
import { appLinks } from '../../../platform/appLinks/appLinks'

/** The ways into the app that its own links name; elsewhere at its origin lie files. */
const isAppLink = (address: string) =>
  URL.canParse(address) &&
  [location.origin, Global.globalBaseUrl].includes(new URL(address).origin) &&
  /^\/(g|v|game|userinfo|referral|filter)\//.test(new URL(address).pathname)

/** For an address that is no page of the product: the app's own leads to its first page, any other to the browser. */
export function openExternalUrl(address: string): void {
  if (address === `${Global.globalBaseUrl}/`) navigator.popToFirst()
  else if (isAppLink(address)) appLinks.dispatchLink(address)
  else window.open(address, '_blank', 'noopener')
}
