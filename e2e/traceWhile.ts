import type { Page } from '@playwright/test'

export interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  args: { name?: string; src_file?: string; frame_reporter?: Frame }
  /** In microseconds, as `ts`. */
  dur?: number
  /** Of the processor. */
  tdur?: number
}

interface Frame {
  /** The main thread is named also where a scroll only had to wait for it to begin. */
  scroll_state: 'SCROLL_NONE' | 'SCROLL_MAIN_THREAD' | 'SCROLL_COMPOSITOR_THREAD'
  /** What moves stood still in it. */
  affects_smoothness: boolean
  /** Some of it wasn't painted yet. */
  has_missing_content: boolean
}

/** What the whole browser notes meanwhile, of these categories. */
export async function traceWhile(
  page: Page,
  includedCategories: string[],
  act: () => Promise<unknown>,
): Promise<TraceEvent[]> {
  const browser = await page.context().newCDPSession(page)
  const events: TraceEvent[] = []
  browser.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])))
  await browser.send('Tracing.start', { traceConfig: { excludedCategories: ['*'], includedCategories } })
  await act()
  const complete = new Promise((resolve) => browser.once('Tracing.tracingComplete', resolve))
  await browser.send('Tracing.end')
  await complete
  await browser.detach()
  return events
}

/** The frames of the screen in which something scrolls. */
export async function framesOfScrolling(page: Page, scroll: () => Promise<unknown>): Promise<Frame[]> {
  const events = await traceWhile(page, ['benchmark', 'disabled-by-default-devtools.timeline.frame'], scroll)
  const frames = events.flatMap(({ args }) => args.frame_reporter ?? [])
  return frames.filter(({ scroll_state }) => scroll_state !== 'SCROLL_NONE')
}
