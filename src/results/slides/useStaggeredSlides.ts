import { type RefObject, useCallback, useEffect, useState } from 'react'
import { usePagesNearViewport } from '../../ui/media/viewer/usePagesNearViewport'

/** When the others don't wait for the first one any longer. */
const firstSlideTimeout = 1000
/** The first one fades in meanwhile: each of the others is a page of its own, and its making would halt that. */
const remainingSlidesDelay = 200

/** Which slides to load: the first in sight alone, and the others once it shows. */
export function useStaggeredSlides(
  scroller: RefObject<HTMLElement | null>,
  slides: readonly string[] | undefined,
) {
  const [isFirstShown, setFirstShown] = useState(false)
  const near = usePagesNearViewport(scroller, isFirstShown)
  const onShown = useCallback(() => void setTimeout(() => setFirstShown(true), remainingSlidesDelay), [])
  useEffect(() => {
    if (!slides) return
    const timer = setTimeout(() => setFirstShown(true), firstSlideTimeout)
    return () => clearTimeout(timer)
  }, [slides])

  const first = Math.min(...near)
  return { shouldRender: (page: number) => near.has(page) && (isFirstShown || page === first), onShown }
}
