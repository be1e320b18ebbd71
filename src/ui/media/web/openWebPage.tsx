import { lazy } from 'react'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { isOwnPage } from './isOwnPage'
import { openElsewhere } from './openElsewhere'

const SingleWidgetWebWidget = lazy(() =>
  import('./SingleWidgetWebWidget').then((module) => ({ default: module.SingleWidgetWebWidget })),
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
  else if (!isOwnPage(address)) openElsewhere(address)
  else
    void navigator.push({
      name: '/SingleWidgetWebWidget',
      kind: 'page',
      render: () => (
        <SingleWidgetWebWidget url={address} title={title} subscribeCallBack={subscribeCallBack} />
      ),
    })
}
