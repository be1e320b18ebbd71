import { hasTimeZone, parseAsUtc } from '../../core/format/parseAsUtc'
import type { ProcessList } from '../../model/task/ProcessList'
import { serverClock } from '../../platform/serverClock'

/**
 * When a task was begun, in milliseconds since the epoch. Where the back end names no zone, it writes what the
 * clocks of `timezone` show; without a readable time the task begins now.
 */
export function taskStartTime(
  { taskMode, created_at, create_at }: ProcessList,
  timezone: string | undefined,
  now = serverClock.now(),
): number {
  const text = (taskMode === 'process_list' ? created_at : create_at) ?? ''
  const written = parseAsUtc(text)?.getTime()
  if (written === undefined) return now
  return hasTimeZone(text) ? written : now - (localTimeIn(timezone, now) - written)
}

/** What the clocks of a zone show, as if it were Greenwich; those of this phone where the zone is unknown. */
function localTimeIn(timeZone: string | undefined, now: number): number {
  try {
    // The Swedes write a time as computers do.
    return Date.parse(`${new Date(now).toLocaleString('sv-SE', timeZone ? { timeZone } : {})}Z`)
  } catch {
    return localTimeIn(undefined, now)
  }
}
