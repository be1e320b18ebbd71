import { namesZone, timeAsWritten } from '../../core/format/timeAsWritten'
import type { ProcessList } from '../../model/task/ProcessList'
import { serviceClock } from '../../platform/serviceClock'

/**
 * When a task was begun, in milliseconds since the epoch. Where the back end names no zone, it writes what the
 * clocks of `timezone` show; without a readable time the task begins now.
 */
export function beginningOf(
  { taskMode, created_at, create_at }: ProcessList,
  timezone: string | undefined,
  now = serviceClock.now(),
): number {
  const text = (taskMode === 'process_list' ? created_at : create_at) ?? ''
  const written = timeAsWritten(text)?.getTime()
  if (written === undefined) return now
  return namesZone(text) ? written : now - (clockIn(timezone, now) - written)
}

/** What the clocks of a zone show, as if it were Greenwich; those of this phone where the zone is unknown. */
function clockIn(timeZone: string | undefined, now: number): number {
  try {
    // The Swedes write a time as computers do.
    return Date.parse(`${new Date(now).toLocaleString('sv-SE', timeZone ? { timeZone } : {})}Z`)
  } catch {
    return clockIn(undefined, now)
  }
}
