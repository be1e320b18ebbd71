import type { Page } from '@playwright/test'
import type { Benchmark } from './Benchmark'
import { least } from './least'
import { longestTaskWhile } from './longestTaskWhile'
import { servePage } from './servePage'

const events = 600
const time = 10_000

/** The page of a task whose steps and words keep coming, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newPhone }) => {
  const app = await servePage('tasks')
  const phone = await newPhone({ serviceWorkers: 'block' })
  try {
    const page = await phone.newPage()
    const value = await least(3, async () => {
      await page.goto(app.address)
      await page.waitForFunction('window.tell')
      const told = page.evaluate(`tell(${events}, ${time})`)
      await page.getByText('Question 1', { exact: true }).waitFor()
      return longestTaskWhile(page, () => Promise.all([told, scrollAbout(page)]))
    })
    return [{ name: `Longest task while ${events} events stream in`, value, unit: 'ms', limit: 50 }]
  } finally {
    await phone.close()
    await app.close()
  }
}

/** Down to where the words come, and back up again. */
async function scrollAbout(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  for (const end = Date.now() + time; Date.now() < end; ) {
    for (const yDistance of [-900, -900, -900, 600]) {
      await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 450, yDistance, speed: 2000 })
    }
  }
}
