import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { flag, integer, recordOf, text } from '../../../core/json/Codec'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'
import { openExternalUrl } from '../web/openExternalUrl'
import { injectIframeBridge } from './injectIframeBridge'
import styles from './SandboxedPage.module.css'

/** So long after a tap, in milliseconds, what the page follows counts as tapped. */
const tapTimeout = 1000
/** For so long after a tap anywhere, in milliseconds, the browser may take what its pages do for the user's will. */
const userActivationMs = 6000

const FrameMessage = recordOf({ height: integer, link: text, isIncomplete: flag })

interface Props {
  /** A whole document by somebody else, scripts included. Another one needs another `key`; it may come late. */
  html: string | undefined
  title: string
  onLoad?: () => void
  /** It has loaded, and its content is this high. */
  onHeightChange?: (height: number) => void
}

/**
 * Shows a page that others have written. Its scripts run, but in an origin of their own: without the app's storage,
 * token, pages or history. It lies in a second frame because a document without an address has the rules of the one
 * around it, and the app's own allow no such scripts. Fingers scroll and enlarge what it lies in; taps reach it. What it
 * lacks comes with the network.
 */
export function SandboxedPage({ html, title, onLoad, onHeightChange }: Props) {
  const room = useRef<HTMLIFrameElement>(null)
  const [isShown, setShown] = useState(false)
  const entries = useRef(0)
  const tappedAt = useRef(Number.NEGATIVE_INFINITY)
  /** When the user has last turned to the app itself: what opened this page was that. */
  const awayAt = useRef(performance.now())
  const latest = useRef(onHeightChange)
  latest.current = onHeightChange

  const [isReady, setReady] = useState(false)
  const [isIncomplete, setIncomplete] = useState(false)
  const [attempt, setAttempt] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(() => {
    if (isReady && html !== undefined) enter(html)
  }, [isReady, html !== undefined])

  useEffect(() => {
    const note = (event: Event) => {
      // That key leads into the page.
      const isEntering = event instanceof KeyboardEvent && event.key === 'Tab'
      awayAt.current = isEntering ? Number.NEGATIVE_INFINITY : performance.now()
    }
    const types = ['pointerdown', 'pointerup', 'keydown']
    for (const type of types) window.addEventListener(type, note, true)
    return () => {
      for (const type of types) window.removeEventListener(type, note, true)
    }
  }, [])

  const enter = (html: string) => {
    const { contentDocument, contentWindow } = room.current!
    // Without a network the browser has put a page of its own there.
    if (!contentDocument || !contentWindow) return setIncomplete(true)
    const before = contentDocument.querySelector('iframe')
    const page = contentDocument.createElement('iframe')
    page.sandbox.add('allow-scripts')
    page.srcdoc = injectIframeBridge(html)
    page.onload = () => {
      before?.remove()
      setShown(true)
      onLoad?.()
      // A script has tried to lead elsewhere, which ends at an error of the browser's. One that goes on has had its turn.
      page.onload = () => {
        page.remove()
        if (entries.current++ < 3) enter(html)
      }
    }
    contentWindow.addEventListener('message', ({ source, data }) => {
      if (source !== page.contentWindow) return
      const { height, link, isIncomplete } = FrameMessage.read(data) ?? {}
      if (isIncomplete) setIncomplete(true)
      if (height) latest.current?.(height)
      if (link && /^(https?|mailto|tel):/.test(link) && isChosen()) openExternalUrl(link)
    })
    contentDocument.body.append(page)
  }
  /** Its scripts may follow links, too, and take the focus: only a tap or a key of the user's counts, there and not before. */
  const isChosen = () => {
    const now = performance.now()
    const hasKeys = document.activeElement === room.current && now - awayAt.current > userActivationMs
    return now - tappedAt.current < tapTimeout || (hasKeys && navigator.userActivation.isActive)
  }
  const complete = () => {
    setIncomplete(false)
    if (html !== undefined && room.current!.contentDocument) return enter(html)
    setReady(false)
    setAttempt(attempt + 1)
  }
  useRetryWhenOnline(isIncomplete ? complete : undefined)

  const tap = ({ nativeEvent: { offsetX: x, offsetY: y } }: MouseEvent) => {
    tappedAt.current = performance.now()
    const page = room.current!.contentDocument?.querySelector('iframe')
    // Its origin has no name.
    page?.contentWindow?.postMessage({ tap: { x, y } }, '*')
  }
  return (
    // biome-ignore lint/a11y: what can be tapped lies in the page
    <div className={styles.page} onClick={tap}>
      <iframe
        key={attempt}
        ref={room}
        className={isShown ? styles.shown : undefined}
        src="/foreign.html"
        title={title}
        onLoad={() => setReady(true)}
      />
    </div>
  )
}
