import type { ProcessList } from '../../model/task/ProcessList'
import { serviceClock } from '../../platform/serviceClock'

/**
 * When a task was begun, in milliseconds since the epoch. The back end writes what the clocks of `timezone` show;
 * without a readable time the task begins now.
 */
export function beginningOf(
  { taskMode, created_at, create_at }: ProcessList,
  timezone: string | undefined,
  now = serviceClock.now(),
): number {
  const written = Date.parse(`${taskMode === 'process_list' ? created_at : create_at}Z`)
  return Number.isNaN(written) ? now : now - (clockIn(timezone, now) - written)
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
