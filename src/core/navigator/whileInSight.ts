import { reaction } from 'mobx'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { inAppLogUtil } from '../inAppLogUtil'
import { navigator } from './Navigator'

/**
 * Tells how long a page was in sight, in milliseconds, whenever it no longer is: something lies on top of it, the user
 * has left the app, or it was stopped by what this returns.
 */
export function whileInSight(routeName: string, onHidden: (time: number) => void): () => void {
  let shownAt: number | undefined
  const update = (isShown: boolean) => {
    if (isShown) {
      shownAt ??= performance.now()
    } else if (shownAt !== undefined) {
      const time = performance.now() - shownAt
      shownAt = undefined
      inAppLogUtil.logInfo(`${routeName} was in sight for ${Math.trunc(time / 1000)} s`)
      onHidden(time)
    }
  }
  const isTop = () => navigator.top?.name === routeName
  const stopFollowing = reaction(isTop, (isTop) => update(isTop && appLifecycle.state === 'resumed'), {
    fireImmediately: true,
  })
  const stopObserving = appLifecycle.observe((state) => update(isTop() && state === 'resumed'))
  return () => {
    stopFollowing()
    stopObserving()
    update(false)
  }
}
