import { type RefObject, useEffect, useState } from 'react'
import { observePageVisibility } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { nextPaint } from './nextPaint'

/**
 * True while the element is in the viewport, nothing covers its page, the app is in the foreground, and the user doesn't
 * prefer reduced motion.
 */
export function useShouldAnimate(element: RefObject<Element | null>): boolean {
  const page = useOwnRoute()
  const [shouldAnimate, setShouldAnimate] = useState(false)
  useEffect(() => {
    let isInViewport = false
    let isPageVisible = false
    const update = () => {
      const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches
      setShouldAnimate(isInViewport && isPageVisible && !prefersReducedMotion)
    }
    const observer = new IntersectionObserver(
      (entries) => {
        isInViewport = entries.at(-1)!.isIntersecting
        update()
      },
      { threshold: 0.5 },
    )
    observer.observe(element.current!)
    const stopObserving = observePageVisibility(page, (isVisible) => {
      isPageVisible = isVisible
      // Let the page or dialog that opened or closed paint first.
      void nextPaint().then(update)
    })
    return () => {
      stopObserving()
      observer.disconnect()
    }
  }, [element, page])
  return shouldAnimate
}
