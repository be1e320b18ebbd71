import { type RefObject, useCallback, useEffect, useState } from 'react'
import { useNearPages } from '../../ui/media/viewer/useNearPages'

/** When the others don't wait for the first one any longer. */
const longestWait = 1000
/** The first one fades in meanwhile: each of the others is a page of its own, and its making would halt that. */
const pause = 200

/** Which slides to load: the first in sight alone, and the others once it shows. */
export function useSlidesInTurn(
  scroller: RefObject<HTMLElement | null>,
  slides: readonly string[] | undefined,
) {
  const [isFirstShown, setFirstShown] = useState(false)
  const near = useNearPages(scroller, isFirstShown)
  const onShown = useCallback(() => void setTimeout(() => setFirstShown(true), pause), [])
  useEffect(() => {
    if (!slides) return
    const timer = setTimeout(() => setFirstShown(true), longestWait)
    return () => clearTimeout(timer)
  }, [slides])

  const first = Math.min(...near)
  return { isDue: (page: number) => near.has(page) && (isFirstShown || page === first), onShown }
}
