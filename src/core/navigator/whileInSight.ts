import { reaction } from 'mobx'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { inAppLogUtil } from '../inAppLogUtil'
import { navigator } from './Navigator'

/**
 * Tells when a page comes into sight, at once if it is, and when it no longer is: something lies on top of it, or the
 * user has left the app. Returns the way to stop.
 */
export function followSight(routeName: string, onChange: (isInSight: boolean) => void): () => void {
  let wasInSight = false
  const update = () => {
    const isInSight = navigator.top?.name === routeName && appLifecycle.state === 'resumed'
    if (isInSight === wasInSight) return
    wasInSight = isInSight
    onChange(isInSight)
  }
  const stopFollowing = reaction(() => navigator.top?.name, update, { fireImmediately: true })
  const stopObserving = appLifecycle.observe(update)
  return () => {
    stopFollowing()
    stopObserving()
  }
}

/** Tells how long a page was in sight, in milliseconds, whenever it no longer is, or when what this returns is called. */
export function whileInSight(routeName: string, onHidden: (time: number) => void): () => void {
  let shownAt: number | undefined
  const hide = () => {
    if (shownAt === undefined) return
    const time = performance.now() - shownAt
    shownAt = undefined
    inAppLogUtil.logInfo(`${routeName} was in sight for ${Math.trunc(time / 1000)} s`)
    onHidden(time)
  }
  const stop = followSight(routeName, (isInSight) => {
    if (isInSight) shownAt = performance.now()
    else hide()
  })
  return () => {
    stop()
    hide()
  }
}
