import type { Page } from '@playwright/test'
import { type TraceEvent, traceWhile } from '../e2e/traceWhile'
import { machine } from './machine'

/**
 * How many milliseconds of a phone's processor a page's longest task takes, whatever else the machine does. Of all pages
 * in the browser: the others have nothing to do. Now and then it tidies up its whole memory, which says nothing about the
 * task that it does it in. To be asked of a page that isn't slowed: to slow it makes waiting longer, too.
 */
export async function longestTaskWhile(page: Page, act: () => Promise<unknown>): Promise<number> {
  const events = await traceWhile(page, ['toplevel', 'v8'], act)
  const threads = events.flatMap(({ args, pid, tid }) =>
    args.name === 'CrRendererMain' ? `${pid} ${tid}` : [],
  )
  const named = (...wanted: string[]) =>
    events.filter(({ name, pid, tid }) => wanted.includes(name) && threads.includes(`${pid} ${tid}`))
  const tidyings = named('MajorGC', 'V8.GCIncrementalMarking')
  // Most of the tidying has tasks of its own.
  const tasks = named('ThreadControllerImpl::RunTask').filter(
    ({ args }) => !args.src_file?.includes('/heap/'),
  )
  const lengths = tasks.map((task) =>
    tidyings
      .filter(({ pid, ts }) => pid === task.pid && ts >= task.ts && ts < task.ts + (task.dur ?? 0))
      .reduce((rest, tidying) => rest - cpuMicroseconds(tidying), cpuMicroseconds(task)),
  )
  return (lengths.reduce((longest, length) => Math.max(longest, length), 0) / 1000) * machine.speedOverPhone
}

/** On some machines the processor's clock leaps ahead: no task works longer than it lasts. */
const cpuMicroseconds = ({ dur = 0, tdur = 0 }: TraceEvent) => Math.min(dur, tdur)
