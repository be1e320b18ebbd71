import { useEffect, useRef } from 'react'
import { retryOnReconnect } from '../../core/retryOnReconnect'

/** Calls `retry` whenever the network comes back. Pass undefined while there is nothing to retry. */
export function useRetryWhenOnline(retry: (() => void) | undefined): void {
  const latest = useRef(retry)
  latest.current = retry
  const hasFailed = retry !== undefined
  useEffect(() => {
    if (hasFailed) return retryOnReconnect(() => latest.current?.())
  }, [hasFailed])
}
