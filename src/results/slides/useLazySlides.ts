import { type RefObject, useCallback, useEffect, useState } from 'react'
import { usePagesNearViewport } from '../../ui/media/viewer/usePagesNearViewport'

/** Time after which the other slides stop waiting for the first one, in ms. */
const firstSlideTimeout = 1000
/** Lets the first slide fade in. Creating the others, each in its own iframe, would interrupt the animation. */
const remainingSlidesDelay = 200

/** Renders the first visible slide on its own, and the others once it's shown. */
export function useLazySlides(
  scroller: RefObject<HTMLElement | null>,
  slides: readonly string[] | undefined,
) {
  const [isFirstShown, setFirstShown] = useState(false)
  const nearPages = usePagesNearViewport(scroller, isFirstShown)
  const onShown = useCallback(() => void setTimeout(() => setFirstShown(true), remainingSlidesDelay), [])
  useEffect(() => {
    if (!slides) return
    const timer = setTimeout(() => setFirstShown(true), firstSlideTimeout)
    return () => clearTimeout(timer)
  }, [slides])

  const firstPage = Math.min(...nearPages)
  return {
    shouldRender: (page: number) => nearPages.has(page) && (isFirstShown || page === firstPage),
    onShown,
  }
}
