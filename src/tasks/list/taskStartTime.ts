import { hasTimeZone, parseAsUtc } from '../../core/format/parseAsUtc'
import type { ProcessList } from '../../model/task/ProcessList'
import { serverClock } from '../../platform/serverClock'

/**
 * Returns when a task was started, in ms since the epoch. Timestamps without an offset are local times in `timezone`.
 * If the timestamp is missing or invalid, returns the current time.
 */
export function taskStartTime(
  { taskMode, created_at, create_at }: ProcessList,
  timezone: string | undefined,
  now = serverClock.now(),
): number {
  const text = (taskMode === 'process_list' ? created_at : create_at) ?? ''
  const timestamp = parseAsUtc(text)?.getTime()
  if (timestamp === undefined) return now
  if (hasTimeZone(text)) return timestamp
  const utcOffset = localTimeIn(timezone, now) - now
  return timestamp - utcOffset
}

/** Returns the local time in a time zone as if it were UTC. If the time zone is unknown, uses the phone's. */
function localTimeIn(timeZone: string | undefined, now: number): number {
  try {
    // The Swedish locale uses a format that `Date.parse` understands.
    return Date.parse(`${new Date(now).toLocaleString('sv-SE', timeZone ? { timeZone } : {})}Z`)
  } catch {
    return localTimeIn(undefined, now)
  }
}
