import { Global } from '../../../core/environment/Global'
import { navigator } from '../../../core/navigator/Navigator'
import { appLinks } from '../../../platform/appLinks/appLinks'

/** Links that open a page of the app. Other paths on its origins are files or web pages. */
const isAppLink = (url: string) =>
  URL.canParse(url) &&
  [location.origin, Global.globalBaseUrl].includes(new URL(url).origin) &&
  /^\/(g|v|game|userinfo|referral|filter)\//.test(new URL(url).pathname)

/** Opens a URL that isn't a first-party page: links to the app in the app, and all others in the browser. */
export function openAppLinkOrExternalUrl(url: string): void {
  if (url === `${Global.globalBaseUrl}/`) navigator.popToFirst()
  else if (isAppLink(url)) appLinks.dispatchLink(url)
  else window.open(url, '_blank', 'noopener')
}
