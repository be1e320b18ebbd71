import { useEffect, useRef } from 'react'
import { onReconnect } from '../../core/onReconnect'

/** Does it each time that the network is back. Undefined while nothing has failed. */
export function useRetryWhenOnline(retry: (() => void) | undefined): void {
  const latest = useRef(retry)
  latest.current = retry
  const isWanted = retry !== undefined
  useEffect(() => {
    if (isWanted) return onReconnect(() => latest.current?.())
  }, [isWanted])
}
