import type { Page } from '@playwright/test'
import { machine } from './machine'

interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  args: { name?: string }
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
    includedCategories: ['disabled-by-default-devtools.timeline', 'v8', 'cppgc'],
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
  const tidyings = named('MajorGC', 'V8.GCIncrementalMarking', 'CppGC.IncrementalSweep')
  const lengths = named('RunTask').map(({ pid, ts, dur = 0, tdur = 0 }) =>
    tidyings
      .filter((tidying) => tidying.pid === pid && tidying.ts >= ts && tidying.ts < ts + dur)
      .reduce((rest, tidying) => rest - (tidying.tdur ?? 0), tdur),
  )
  return (lengths.reduce((longest, length) => Math.max(longest, length), 0) / 1000) * machine.pace
}
