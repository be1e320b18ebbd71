import { useEffect, useState } from 'react'
import { serviceClock } from '../../platform/serviceClock'

/** Whole seconds since `begin`, a time by the back end's clock in milliseconds since the epoch. */
export function useSeconds(begin: number): number {
  const [now, setNow] = useState(serviceClock.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(serviceClock.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  return Math.max(0, Math.trunc((now - begin) / 1000))
}
