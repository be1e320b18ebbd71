import { useEffect, useRef } from 'react'
import { onReconnect } from '../../core/onReconnect'

/** Calls `retry` whenever the network comes back. Pass undefined while there is nothing to retry. */
export function useRetryWhenOnline(retry: (() => void) | undefined): void {
  const latest = useRef(retry)
  latest.current = retry
  const hasFailed = retry !== undefined
  useEffect(() => {
    if (hasFailed) return onReconnect(() => latest.current?.())
  }, [hasFailed])
}
