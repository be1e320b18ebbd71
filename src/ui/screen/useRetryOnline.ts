import { useEffect, useRef } from 'react'
import { onNetworkBack } from '../../core/onNetworkBack'

/** Does it each time that the network is back. Undefined while nothing has failed. */
export function useRetryOnline(retry: (() => void) | undefined): void {
  const latest = useRef(retry)
  latest.current = retry
  const isWanted = retry !== undefined
  useEffect(() => {
    if (isWanted) return onNetworkBack(() => latest.current?.())
  }, [isWanted])
}
