import { showFailToast } from '../../../core/feedback/toastUtil'
import { page } from '../../../core/navigator/page'
import { S } from '../../../l10n/S'
import { isFirstPartyPage } from './isFirstPartyPage'
import { openExternalUrl } from './openExternalUrl'

const webPage = page(
  '/SingleWidgetWebWidget',
  async () => (await import('./SingleWidgetWebWidget')).SingleWidgetWebWidget,
)

interface WebPage {
  url: string
  title?: string
  /** Gets what the page hands over when it calls `window.onSubscribeCallBack`. */
  subscribeCallBack?: (values: unknown[]) => void
}

/** Shows one of the product's own pages within the app; any other opens in the browser. Call it from a tap. */
export function openWebPage({ url, title = '', subscribeCallBack }: WebPage): void {
  const typed = /^https?:\/\//.test(url) ? url : `https://${url}`
  const address = URL.canParse(typed) ? new URL(typed).href : undefined
  if (!address) showFailToast(S.current.contentFailedToLoad)
  else if (!isFirstPartyPage(address)) openExternalUrl(address)
  else void webPage.open({ url: address, title, subscribeCallBack })
}
