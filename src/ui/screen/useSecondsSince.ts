import { useEffect, useState } from 'react'
import { serverClock } from '../../platform/serverClock'

/** Whole seconds since `serverTime`, a timestamp from the back end in ms. */
export function useSecondsSince(serverTime: number): number {
  const [now, setNow] = useState(serverClock.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(serverClock.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  return Math.max(0, Math.trunc((now - serverTime) / 1000))
}
