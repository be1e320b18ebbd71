import { useEffect, useState } from 'react'

/** In milliseconds. A text that hasn't grown for this long counts as complete. */
export const streamIdleTimeout = 5000

/** Whether a text is still streaming. New texts count as streaming from the start, others only once they grow. */
export function useIsStreaming(text: string, isJustStarted: boolean): boolean {
  const [completeText, setCompleteText] = useState(isJustStarted ? undefined : text)
  const isStreaming = text !== completeText
  useEffect(() => {
    if (!isStreaming) return
    const timer = setTimeout(setCompleteText, streamIdleTimeout, text)
    return () => clearTimeout(timer)
  }, [text, isStreaming])
  return isStreaming
}
