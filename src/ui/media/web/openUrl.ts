import { showFailToast } from '../../../core/feedback/toastUtil'
import { page } from '../../../core/navigator/page'
import { S } from '../../../l10n/S'
import { isTrustedWebPage } from './isTrustedWebPage'
import { openAppLinkOrExternalUrl } from './openAppLinkOrExternalUrl'

const webPage = page(
  '/SingleWidgetWebWidget',
  async () => (await import('./SingleWidgetWebWidget')).SingleWidgetWebWidget,
)

interface WebPage {
  url: string
  title?: string
  /** Called with the arguments when the page calls `window.onSubscribeCallBack`. */
  subscribeCallBack?: (values: unknown[]) => void
}

/** Opens Zorvi's own web pages in the app, and others in the browser, which requires a user gesture. */
export function openUrl({ url, title = '', subscribeCallBack }: WebPage): void {
  const fullUrl = /^https?:\/\//.test(url) ? url : `https://${url}`
  const normalizedUrl = URL.canParse(fullUrl) ? new URL(fullUrl).href : undefined
  if (!normalizedUrl) showFailToast(S.current.contentFailedToLoad)
  else if (!isTrustedWebPage(normalizedUrl)) openAppLinkOrExternalUrl(normalizedUrl)
  else void webPage.open({ url: normalizedUrl, title, subscribeCallBack })
}
