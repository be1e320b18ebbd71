import { useEffect, useState } from 'react'

/** Whole seconds since `begin`, in milliseconds since the epoch. They stand still once nothing runs any more. */
export function useSeconds(begin: number, isRunning = true): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!isRunning) return
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [isRunning])
  return Math.max(0, Math.trunc((now - begin) / 1000))
}
