import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { flag, integer, recordOf, text } from '../../../core/json/Codec'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'
import { openAppLinkOrExternalUrl } from '../web/openAppLinkOrExternalUrl'
import { injectIframeBridge } from './injectIframeBridge'
import styles from './SandboxedPage.module.css'

/** In milliseconds. A link that the page opens this soon after a tap counts as tapped. */
const tapTimeout = 1000
/** In milliseconds. `navigator.userActivation` can stay active for this long after a tap anywhere in the app. */
const userActivationMs = 6000
const maxReloads = 3

const FrameMessage = recordOf({ height: integer, link: text, isIncomplete: flag })

interface Props {
  /** A complete third-party document with scripts. May be undefined at first. For another document, change the `key`. */
  html: string | undefined
  title: string
  onLoad?: () => void
  /** Called with the height of the content once it has loaded. */
  onHeightChange?: (height: number) => void
}

/**
 * Runs third-party HTML in a sandboxed iframe, whose opaque origin can't access the app's storage, token, pages or
 * history. That iframe is nested in another one, foreign.html, because an iframe without a URL inherits the content
 * security policy of its parent, and the app's own policy would block the scripts.
 */
export function SandboxedPage({ html, title, onLoad, onHeightChange }: Props) {
  const outerFrame = useRef<HTMLIFrameElement>(null)
  const [isShown, setShown] = useState(false)
  const reloadCount = useRef(0)
  const lastTapAt = useRef(Number.NEGATIVE_INFINITY)
  /** Time of the last input outside the page, such as the tap that opened it. */
  const lastOutsideInputAt = useRef(performance.now())
  const latest = useRef(onHeightChange)
  latest.current = onHeightChange

  const [isOuterFrameReady, setOuterFrameReady] = useState(false)
  const [isIncomplete, setIncomplete] = useState(false)
  const [attempt, setAttempt] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: loads only the first document
  useEffect(() => {
    if (isOuterFrameReady && html !== undefined) loadPage(html)
  }, [isOuterFrameReady, html !== undefined])

  useEffect(() => {
    const recordInput = (event: Event) => {
      // Tab may move the focus into the page, where the next key press counts immediately.
      const isTabKey = event instanceof KeyboardEvent && event.key === 'Tab'
      lastOutsideInputAt.current = isTabKey ? Number.NEGATIVE_INFINITY : performance.now()
    }
    const types = ['pointerdown', 'pointerup', 'keydown']
    for (const type of types) window.addEventListener(type, recordInput, true)
    return () => {
      for (const type of types) window.removeEventListener(type, recordInput, true)
    }
  }, [])

  const loadPage = (html: string) => {
    const { contentDocument, contentWindow } = outerFrame.current!
    // Offline, the frame contains the browser's error page, which scripts can't access.
    if (!contentDocument || !contentWindow) return setIncomplete(true)
    const previousPage = contentDocument.querySelector('iframe')
    const page = contentDocument.createElement('iframe')
    page.sandbox.add('allow-scripts')
    page.srcdoc = injectIframeBridge(html)
    page.onload = () => {
      previousPage?.remove()
      setShown(true)
      onLoad?.()
      // If a script navigates away, the browser shows an error page and `load` fires again. Restore the page, but give
      // up on scripts that keep trying.
      page.onload = () => {
        page.remove()
        reloadCount.current++
        if (reloadCount.current <= maxReloads) loadPage(html)
      }
    }
    contentWindow.addEventListener('message', ({ source, data }) => {
      if (source !== page.contentWindow) return
      const { height, link, isIncomplete } = FrameMessage.read(data) ?? {}
      if (isIncomplete) setIncomplete(true)
      if (height) latest.current?.(height)
      if (link && /^(https?|mailto|tel):/.test(link) && isOpenedByUser()) openAppLinkOrExternalUrl(link)
    })
    contentDocument.body.append(page)
  }
  /** True after a tap or key press in the page. Its scripts can open links and take the focus, too. */
  const isOpenedByUser = () => {
    const now = performance.now()
    const isUsingKeyboard =
      document.activeElement === outerFrame.current && now - lastOutsideInputAt.current > userActivationMs
    const hasJustTapped = now - lastTapAt.current < tapTimeout
    return hasJustTapped || (isUsingKeyboard && navigator.userActivation.isActive)
  }
  const reload = () => {
    setIncomplete(false)
    if (html !== undefined && outerFrame.current!.contentDocument) return loadPage(html)
    // The outer frame itself failed to load.
    setOuterFrameReady(false)
    setAttempt(attempt + 1)
  }
  useRetryWhenOnline(isIncomplete ? reload : undefined)

  /** The frames ignore pointer events, so that gestures scroll and zoom the app around them. Only taps are forwarded. */
  const forwardTap = ({ nativeEvent: { offsetX: x, offsetY: y } }: MouseEvent) => {
    lastTapAt.current = performance.now()
    const page = outerFrame.current!.contentDocument?.querySelector('iframe')
    // Opaque origins can only be addressed with "*".
    page?.contentWindow?.postMessage({ tap: { x, y } }, '*')
  }
  return (
    // biome-ignore lint/a11y: the interactive elements are in the page
    <div className={styles.page} onClick={forwardTap}>
      <iframe
        key={attempt}
        ref={outerFrame}
        className={isShown ? styles.shown : undefined}
        src="/foreign.html"
        title={title}
        onLoad={() => setOuterFrameReady(true)}
      />
    </div>
  )
}
