import type { Page } from '@playwright/test'

interface TraceEvent {
  name: string
  pid: number
  tid: number
  args: { name?: string }
  /** Microseconds of the processor. */
  tdur?: number
}

/**
 * How many milliseconds of the processor a page's longest task takes, whatever else the machine does. Of all pages on the
 * phone: the others have nothing to do.
 */
export async function longestTaskWhile(page: Page, act: () => Promise<unknown>): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  const events: TraceEvent[] = []
  browser.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])))
  const traceConfig = {
    excludedCategories: ['*'],
    includedCategories: ['disabled-by-default-devtools.timeline'],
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
  const tasks = events.filter(({ name, pid, tid }) => name === 'RunTask' && threads.includes(`${pid} ${tid}`))
  return tasks.reduce((longest, { tdur = 0 }) => Math.max(longest, tdur), 0) / 1000
}
