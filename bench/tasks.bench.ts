/*
 * Loads a task page three times and measures its longest task while events arrive and the page
 * scrolls. The page's own `tell` function produces the events, and `scrollAbout` sends the
 * gestures from outside, for the same ten seconds. Both have to end before a run counts as done.
 */
import type { Page } from '@playwright/test'
import type { Benchmark } from './Benchmark'
import { longestTaskWhile } from './longestTaskWhile'
import { minimum } from './minimum'
import { servePage } from './servePage'

const eventCount = 600
const durationMs = 10_000

/** The page of a task whose steps and words keep coming, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('tasks')
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    const page = await phone.newPage()
    const value = await minimum(3, async () => {
      await page.goto(app.url)
      // The load event doesn't prove that `tell` is already defined, and calling it too early
      // would throw.
      await page.waitForFunction('window.tell')
      const told = page.evaluate(`tell(${eventCount}, ${durationMs})`)
      // Keeps the first rendering out of the measurement, which starts once there is content to
      // scroll.
      await page.getByText('Question 1', { exact: true }).waitFor()
      return longestTaskWhile(page, () => Promise.all([told, scrollAbout(page)]))
    })
    return [{ name: `Longest task while ${eventCount} events stream in`, value, unit: 'ms', limit: 50 }]
  } finally {
    await phone.close()
    await app.close()
  }
}

/** Down to where the words come, and back up again. */
async function scrollAbout(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  for (const end = Date.now() + durationMs; Date.now() < end; ) {
    for (const yDistance of [-900, -900, -900, 600]) {
      // Each gesture is awaited, so they never overlap. The distances add up to 3300, about 1.7
      // seconds a round at this speed.
      await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 450, yDistance, speed: 2000 })
    }
  }
}
