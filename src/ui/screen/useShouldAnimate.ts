import { type RefObject, useEffect, useState } from 'react'
import { observePageVisibility } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { nextPaint } from './nextPaint'

/**
 * True while it may move: it is on the screen, nothing lies over its page, the app is in front, and the user wants things
 * to move at all.
 */
export function useShouldAnimate(element: RefObject<Element | null>): boolean {
  const page = useOwnRoute()
  const [isWatched, setWatched] = useState(false)
  useEffect(() => {
    let isOnScreen = false
    let isInSight = false
    const update = () => {
      const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches
      setWatched(isOnScreen && isInSight && !isStill)
    }
    const observer = new IntersectionObserver(
      (entries) => {
        isOnScreen = entries.at(-1)!.isIntersecting
        update()
      },
      { threshold: 0.5 },
    )
    observer.observe(element.current!)
    const stopFollowing = observePageVisibility(page, (isSeen) => {
      isInSight = isSeen
      // What covers it comes first.
      void nextPaint().then(update)
    })
    return () => {
      stopFollowing()
      observer.disconnect()
    }
  }, [element, page])
  return isWatched
}
