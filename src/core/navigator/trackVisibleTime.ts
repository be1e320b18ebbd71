import { reaction } from 'mobx'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { inAppLogUtil } from '../inAppLogUtil'
import { navigator, type RouteEntry } from './Navigator'

/**
 * Reports whether a page is visible, immediately and on every change. A page isn't visible while something covers it or
 * the app is in the background. Without a page, only the app counts. Returns an unsubscribe function.
 */
export function observePageVisibility(
  page: RouteEntry | undefined,
  onChange: (isVisible: boolean) => void,
): () => void {
  let wasVisible: boolean | undefined
  const update = () => {
    const isVisible = (!page || navigator.top === page) && appLifecycle.state === 'resumed'
    if (isVisible === wasVisible) return
    wasVisible = isVisible
    onChange(isVisible)
  }
  const stopReaction = reaction(() => navigator.top, update, { fireImmediately: true })
  const stopObserving = appLifecycle.observe(update)
  return () => {
    stopReaction()
    stopObserving()
  }
}

/**
 * For media on a page: calls `pause` whenever the page gets hidden, and immediately if it already is. A page that is
 * being closed doesn't count as hidden. Returns an unsubscribe function.
 */
export function onPageHidden(page: RouteEntry | undefined, pause: () => void): () => void {
  return observePageVisibility(page, (isVisible) => {
    if (!isVisible && !page?.isClosing) pause()
  })
}

/** Reports how long a page was visible, in ms, whenever it gets hidden and when the returned function is called. */
export function trackVisibleTime(
  page: RouteEntry | undefined,
  onHidden: (durationMs: number) => void,
): () => void {
  let shownAt: number | undefined
  const hide = () => {
    if (shownAt === undefined) return
    const durationMs = performance.now() - shownAt
    shownAt = undefined
    inAppLogUtil.logInfo(`${page?.name} was visible for ${Math.trunc(durationMs / 1000)} s`)
    onHidden(durationMs)
  }
  const stop = observePageVisibility(page, (isVisible) => {
    if (isVisible) shownAt = performance.now()
    else hide()
  })
  return () => {
    stop()
    hide()
  }
}
