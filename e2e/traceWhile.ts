import type { Page } from '@playwright/test'

export interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  args: { name?: string; src_file?: string; frame_reporter?: Frame }
  /** Duration in microseconds, like `ts`. */
  dur?: number
  /** CPU time in microseconds. */
  tdur?: number
}

interface Frame {
  /** Also `SCROLL_MAIN_THREAD` if the scroll only had to wait for the main thread to start. */
  scroll_state: 'SCROLL_NONE' | 'SCROLL_MAIN_THREAD' | 'SCROLL_COMPOSITOR_THREAD'
  /** Whether moving content stuttered in this frame. */
  affects_smoothness: boolean
  /** Whether a part of the frame hadn't been painted yet. */
  has_missing_content: boolean
}

/** Records the browser's trace events of these categories while `act` runs. */
export async function traceWhile(
  page: Page,
  includedCategories: string[],
  act: () => Promise<unknown>,
): Promise<TraceEvent[]> {
  const devTools = await page.context().newCDPSession(page)
  const events: TraceEvent[] = []
  devTools.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])))
  await devTools.send('Tracing.start', { traceConfig: { excludedCategories: ['*'], includedCategories } })
  await act()
  const isComplete = new Promise((resolve) => devTools.once('Tracing.tracingComplete', resolve))
  await devTools.send('Tracing.end')
  await isComplete
  await devTools.detach()
  return events
}

/** The frames in which something scrolled. */
export async function framesOfScrolling(page: Page, scroll: () => Promise<unknown>): Promise<Frame[]> {
  const events = await traceWhile(page, ['benchmark', 'disabled-by-default-devtools.timeline.frame'], scroll)
  const frames = events.flatMap(({ args }) => args.frame_reporter ?? [])
  return frames.filter(({ scroll_state }) => scroll_state !== 'SCROLL_NONE')
}
