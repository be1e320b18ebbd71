import { useEffect, useState } from 'react'

/** In milliseconds. A text that has not grown for so long is complete. */
export const streamIdleTimeout = 5000

/** Whether more is to come. A text that has just begun is growing from the start; others have to show it. */
export function useIsStreaming(text: string, hasJustBegun: boolean): boolean {
  const [complete, setComplete] = useState(hasJustBegun ? undefined : text)
  const isGrowing = text !== complete
  useEffect(() => {
    if (!isGrowing) return
    const timer = setTimeout(setComplete, streamIdleTimeout, text)
    return () => clearTimeout(timer)
  }, [text, isGrowing])
  return isGrowing
}
