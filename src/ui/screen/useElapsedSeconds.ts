import { useEffect, useState } from 'react'
import { serverClock } from '../../platform/serverClock'

/** Whole seconds since `begin`, a time by the back end's clock in milliseconds since the epoch. */
export function useElapsedSeconds(begin: number): number {
  const [now, setNow] = useState(serverClock.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(serverClock.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  return Math.max(0, Math.trunc((now - begin) / 1000))
}
