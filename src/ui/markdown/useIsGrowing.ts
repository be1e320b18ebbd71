import { useEffect, useState } from 'react'

/** In milliseconds. A text that has not grown for so long is complete. */
export const growthPause = 1500

/** One that is said to be unfinished may pause for longer; but some are never said to be finished. */
export const longestPause = 10_000

/** Whether more is to come. A text that has just begun is growing from the start; others have to show it. */
export function useIsGrowing(text: string, hasJustBegun: boolean, pause: number): boolean {
  const [complete, setComplete] = useState(hasJustBegun ? undefined : text)
  const isGrowing = text !== complete
  useEffect(() => {
    if (!isGrowing) return
    const timer = setTimeout(setComplete, pause, text)
    return () => clearTimeout(timer)
  }, [text, isGrowing, pause])
  return isGrowing
}
