import type { Page } from '@playwright/test'
import { machine } from './machine'

interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  args: { name?: string; src_file?: string }
  /** In microseconds, as `ts`. */
  dur?: number
  /** Of the processor. */
  tdur?: number
}

/**
 * How many milliseconds of a phone's processor a page's longest task takes, whatever else the machine does. Of all pages
 * in the browser: the others have nothing to do. Now and then it tidies up its whole memory, which says nothing about the
 * task that it does it in. To be asked of a page that isn't slowed: to slow it makes waiting longer, too.
 */
export async function longestTaskWhile(page: Page, act: () => Promise<unknown>): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  const events: TraceEvent[] = []
  browser.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])))
  const traceConfig = {
    excludedCategories: ['*'],
    includedCategories: ['toplevel', 'v8'],
  }
  await browser.send('Tracing.start', { traceConfig })
  await act()
  const complete = new Promise((resolve) => browser.once('Tracing.tracingComplete', resolve))
  await browser.send('Tracing.end')
  await complete
  await browser.detach()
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
      .reduce((rest, tidying) => rest - workOf(tidying), workOf(task)),
  )
  return (lengths.reduce((longest, length) => Math.max(longest, length), 0) / 1000) * machine.pace
}

/** On some machines the processor's clock leaps ahead: no task works longer than it lasts. */
const workOf = ({ dur = 0, tdur = 0 }: TraceEvent) => Math.min(dur, tdur)
