import { type RefObject, useCallback, useEffect, useState } from 'react'
import { useNearPages } from '../../ui/media/viewer/useNearPages'

/** When the others don't wait for the first one any longer. */
const longestWait = 1000

/** Which slides to load: the first in sight alone, for each is a page of its own, and the others once it shows. */
export function useSlidesInTurn(scroller: RefObject<HTMLElement | null>) {
  const [isFirstShown, setFirstShown] = useState(false)
  const near = useNearPages(scroller, isFirstShown)
  const onShown = useCallback(() => setFirstShown(true), [])
  useEffect(() => {
    const timer = setTimeout(onShown, longestWait)
    return () => clearTimeout(timer)
  }, [onShown])

  const first = Math.min(...near)
  return { isDue: (page: number) => near.has(page) && (isFirstShown || page === first), onShown }
}
