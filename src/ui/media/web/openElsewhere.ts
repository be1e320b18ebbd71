import { Global } from '../../../core/environment/Global'
import { navigator } from '../../../core/navigator/Navigator'

/** For an address that is no page of the product: the app's own leads to its first page, any other to the browser. */
export function openElsewhere(address: string): void {
  if (address === `${Global.globalBaseUrl}/`) navigator.popToFirst()
  else window.open(address, '_blank', 'noopener')
}
