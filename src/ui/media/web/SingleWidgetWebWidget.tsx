import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef, useState } from 'react'
import { ApiProvider } from '../../../core/ApiProvider'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import { ContentPage } from '../../widgets/ContentPage'
import { LoadFailure } from '../../widgets/LoadFailure'
import { isTrustedWebPage } from './isTrustedWebPage'
import { openAppLinkOrExternalUrl } from './openAppLinkOrExternalUrl'
import styles from './SingleWidgetWebWidget.module.css'
import { webPageToken } from './webPageToken'

interface Props {
  url: string
  title: string
  subscribeCallBack?: ((values: unknown[]) => void) | undefined
}

type PageWindow = Window & { onSubscribeCallBack?: (value?: unknown) => Promise<{ status: 'ok' }> }

/** Shows one of Zorvi's own web pages, which acts for the signed-in user. See `webPageToken`. */
export const SingleWidgetWebWidget = observer(function SingleWidgetWebWidget(props: Props) {
  const { url, title, subscribeCallBack } = props
  const frame = useRef<HTMLIFrameElement>(null)
  const [attempt, setAttempt] = useState(0)
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading')
  useWebPageToken()

  const handleLoad = () => {
    const page = frame.current!.contentWindow as PageWindow
    try {
      // The user may have tapped a link to the app or a file before the listeners below were added.
      if (!isTrustedWebPage(page.location.href)) {
        openAppLinkOrExternalUrl(page.location.href)
        setState('failed')
        return
      }
      page.onSubscribeCallBack = async (...values) => {
        subscribeCallBack?.(values)
        return { status: 'ok' }
      }
      // Safari before 26.2 has no Navigation API, so handle taps on links there.
      if (page.navigation)
        page.navigation.addEventListener('navigate', (event) => handleNavigate(event, page))
      else page.addEventListener('click', (event) => handleLinkClick(event, page))
      setState('shown')
    } catch {
      // Scripts can't access this page: it's the browser's error page or another site.
      setState('failed')
    }
  }
  const retry = () => {
    setAttempt(attempt + 1)
    setState('loading')
  }

  return (
    <ContentPage title={title}>
      {state === 'loading' && <div className={styles.progress} />}
      {state === 'failed' ? (
        <LoadFailure onRetry={retry} />
      ) : (
        <iframe
          key={attempt}
          ref={frame}
          className={`${styles.content} ${state === 'shown' ? styles.shown : ''}`}
          src={withLanguageParam(url)}
          title={title || url}
          allow="camera; microphone; fullscreen"
          onLoad={handleLoad}
        />
      )}
    </ContentPage>
  )
})

/** Requests the page in the app's language, which may differ from the browser's. */
function withLanguageParam(url: string): string {
  const localizedUrl = new URL(url)
  localizedUrl.searchParams.set('lang', S.language)
  return localizedUrl.href
}

/** Lets the web page use the user's token while it's open. */
function useWebPageToken(): void {
  useLayoutEffect(() => {
    const token = locator.find(ApiProvider).token?.replace('Bearer ', '')
    if (!token) return
    webPageToken.store(token)
    window.addEventListener('pagehide', webPageToken.remove)
    return () => {
      window.removeEventListener('pagehide', webPageToken.remove)
      webPageToken.remove()
    }
  }, [])
}

/** Has `followLink` open other pages that would add a history entry or aren't Zorvi's own. */
function handleNavigate(event: NavigateEvent, page: PageWindow): void {
  const { url } = event.destination
  const isDownload = event.downloadRequest !== null
  if (!event.cancelable || event.hashChange || isDownload) return
  const isReplacedInPlace = isTrustedWebPage(url) && event.navigationType !== 'push'
  if (isReplacedInPlace) return
  event.preventDefault()
  followLink(url, page)
}

function handleLinkClick(event: MouseEvent, page: PageWindow): void {
  const link = (event.target as Element).closest('a')
  if (event.defaultPrevented || !link) return
  const opensPage = link.matches('[href]:not([href^="#"], [download], [target])')
  if (!opensPage) return
  event.preventDefault()
  followLink(link.href, page)
}

function followLink(url: string, page: PageWindow): void {
  // `replace` adds no history entry. The phone's back button has to close the page instead.
  if (isTrustedWebPage(url)) page.location.replace(withLanguageParam(url))
  else openAppLinkOrExternalUrl(url)
}
