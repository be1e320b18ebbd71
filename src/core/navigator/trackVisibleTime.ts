import { reaction } from 'mobx'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { inAppLogUtil } from '../inAppLogUtil'
import { navigator, type RouteEntry } from './Navigator'

/**
 * Tells whether a page is in sight, at once and whenever that changes: it isn't while something lies on top of it, or the
 * user has left the app. Without a page, only the latter counts. Returns the way to stop.
 */
export function observePageVisibility(
  page: RouteEntry | undefined,
  onChange: (isInSight: boolean) => void,
): () => void {
  let wasInSight: boolean | undefined
  const update = () => {
    const isInSight = (!page || navigator.top === page) && appLifecycle.state === 'resumed'
    if (isInSight === wasInSight) return
    wasInSight = isInSight
    onChange(isInSight)
  }
  const stopFollowing = reaction(() => navigator.top, update, { fireImmediately: true })
  const stopObserving = appLifecycle.observe(update)
  return () => {
    stopFollowing()
    stopObserving()
  }
}

/**
 * For what plays on a page: tells each time that it has to halt, at once if nobody sees it, as `followSight` does. A page
 * that is being closed isn't covered. Returns the way to stop.
 */
export function onPageHidden(page: RouteEntry | undefined, halt: () => void): () => void {
  return observePageVisibility(page, (isInSight) => {
    if (!isInSight && !page?.isClosing) halt()
  })
}

/** Tells how long a page was in sight, in milliseconds, whenever it no longer is, or when what this returns is called. */
export function trackVisibleTime(page: RouteEntry | undefined, onHidden: (time: number) => void): () => void {
  let shownAt: number | undefined
  const hide = () => {
    if (shownAt === undefined) return
    const time = performance.now() - shownAt
    shownAt = undefined
    inAppLogUtil.logInfo(`${page?.name} was in sight for ${Math.trunc(time / 1000)} s`)
    onHidden(time)
  }
  const stop = observePageVisibility(page, (isInSight) => {
    if (isInSight) shownAt = performance.now()
    else hide()
  })
  return () => {
    stop()
    hide()
  }
}
