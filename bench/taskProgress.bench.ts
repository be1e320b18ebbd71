/*
 * Measures the longest task on the main thread while 600 events stream into a page that is being
 * scrolled. Each of the three runs loads the page anew, starts the stream, waits for the first
 * question and only then measures, with the stream and the scrolling side by side. The context and
 * the server are closed even when a run fails.
 */
import type { Page } from '@playwright/test'
import type { Benchmark } from './Benchmark'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { servePage } from './servePage'

const eventCount = 600
const durationMs = 10_000

/** The page of a running task, with steps and text streaming in. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('tasks')
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    const page = await phone.newPage()
    const value = await measureMinimum(3, async () => {
      await page.goto(app.url)
      await page.waitForFunction('window.streamEvents')
      // Not awaited here, because the streaming is itself part of what is measured. Awaiting it
      // would leave only an idle page.
      const streamed = page.evaluate(`streamEvents(${eventCount}, ${durationMs})`)
      await page.getByText('Question 1', { exact: true }).waitFor()
      return longestTaskOnPhone(page, () => Promise.all([streamed, scrollUpAndDown(page)]))
    })
    return [{ name: `Longest task while ${eventCount} events stream in`, value, unit: 'ms', limit: 50 }]
  } finally {
    await phone.close()
    await app.close()
  }
}

/** Scrolls down to the new text and back up, again and again. */
async function scrollUpAndDown(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  // The clock is checked only between rounds, so the last one may run past the end. A round moves
  // 3 × 900 down and 600 up, 2100 further down in all.
  for (const endTime = Date.now() + durationMs; Date.now() < endTime; ) {
    for (const yDistance of [-900, -900, -900, 600]) {
      await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 450, yDistance, speed: 2000 })
    }
  }
}
