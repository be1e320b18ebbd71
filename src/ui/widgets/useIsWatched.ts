import { reaction } from 'mobx'
import { type RefObject, useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

/**
 * True while it may move: it is on the screen, nothing lies over its page, the app is in front, and the user wants things
 * to move at all.
 */
export function useIsWatched(element: RefObject<Element | null>): boolean {
  const [isWatched, setWatched] = useState(false)
  useEffect(() => {
    const place = element.current!
    let isOnScreen = false
    const isOnTop = () => navigator.top?.name === place.closest<HTMLElement>('[data-route]')?.dataset.route
    const update = () => {
      const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches
      setWatched(isOnScreen && appLifecycle.state === 'resumed' && isOnTop() && !isStill)
    }
    const observer = new IntersectionObserver(
      (entries) => {
        isOnScreen = entries.at(-1)!.isIntersecting
        update()
      },
      { threshold: 0.5 },
    )
    observer.observe(place)
    const ends = [appLifecycle.observe(update), reaction(isOnTop, update), () => observer.disconnect()]
    return () => {
      for (const end of ends) end()
    }
  }, [element])
  return isWatched
}
