import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef, useState } from 'react'
import { ApiProvider } from '../../../core/ApiProvider'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import { ContentFailure } from '../../widgets/ContentFailure'
import { ContentPage } from '../../widgets/ContentPage'
import { isOwnPage } from './isOwnPage'
import { openElsewhere } from './openElsewhere'
import { pageToken } from './pageToken'
import styles from './SingleWidgetWebWidget.module.css'

interface Props {
  url: string
  title: string
  subscribeCallBack?: ((values: unknown[]) => void) | undefined
}

type PageWindow = Window & { onSubscribeCallBack?: (value?: unknown) => Promise<{ status: 'ok' }> }

/** A page of the product within the app. It acts for the signed-in user, whose token lies ready for it meanwhile. */
export const SingleWidgetWebWidget = observer(function SingleWidgetWebWidget(props: Props) {
  const { url, title, subscribeCallBack } = props
  const frame = useRef<HTMLIFrameElement>(null)
  const [attempt, setAttempt] = useState(0)
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading')
  useTokenForPage()

  const loaded = () => {
    const page = frame.current!.contentWindow as PageWindow
    try {
      // A quick finger can follow a link before we listen.
      if (!isOwnPage(page.location.href)) return openElsewhere(page.location.href)
      page.onSubscribeCallBack = async (...values) => {
        subscribeCallBack?.(values)
        return { status: 'ok' }
      }
      // Safari before 26.2 tells of no navigation, but its links are tapped.
      if (page.navigation) page.navigation.addEventListener('navigate', (event) => decide(event, page))
      else page.addEventListener('click', (event) => decideTap(event, page))
      setState('shown')
    } catch {
      // Instead of our page the browser shows one of its own, which says that there is none.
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
        <ContentFailure onRetry={retry} />
      ) : (
        <iframe
          key={attempt}
          ref={frame}
          className={`${styles.content} ${state === 'shown' ? styles.shown : ''}`}
          src={inAppLanguage(url)}
          title={title || url}
          allow="camera; microphone; fullscreen"
          onLoad={loaded}
        />
      )}
    </ContentPage>
  )
})

/** The browser asks for pages in its own language, which need not be the one chosen here. */
function inAppLanguage(url: string): string {
  const address = new URL(url)
  address.searchParams.set('lang', S.language)
  return address.href
}

function useTokenForPage(): void {
  useLayoutEffect(() => {
    const token = locator.find(ApiProvider).token?.replace('Bearer ', '')
    if (!token) return
    pageToken.lend(token)
    window.addEventListener('pagehide', pageToken.takeBack)
    return () => {
      window.removeEventListener('pagehide', pageToken.takeBack)
      pageToken.takeBack()
    }
  }, [])
}

function decide(event: NavigateEvent, page: PageWindow): void {
  const { url } = event.destination
  if (!event.cancelable || event.hashChange || event.downloadRequest !== null) return
  if (isOwnPage(url) && event.navigationType !== 'push') return
  event.preventDefault()
  follow(url, page)
}

function decideTap(event: MouseEvent, page: PageWindow): void {
  const link = (event.target as Element).closest('a')
  if (event.defaultPrevented || !link?.matches('[href]:not([href^="#"], [download], [target])')) return
  event.preventDefault()
  follow(link.href, page)
}

function follow(url: string, page: PageWindow): void {
  // In place: the phone's back belongs to the app's own stack of pages.
  if (isOwnPage(url)) page.location.replace(inAppLanguage(url))
  else openElsewhere(url)
}
