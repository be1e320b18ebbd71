import type { Benchmark } from './Benchmark'
import { longestTaskWhile } from './longestTaskWhile'
import { minimum } from './minimum'
import { servePage } from './servePage'

/** Photos that have no small copy yet, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('picker')
  const open = async () => {
    const phone = await newContext({ serviceWorkers: 'block' })
    const page = await phone.newPage()
    await page.goto(app.url)
    await page.getByText('Choose').waitFor()
    const task = await longestTaskWhile(page, async () => {
      await page.getByText('Choose').tap()
      await page.locator('img[src^="blob:"]').nth(23).waitFor()
    })
    await phone.close()
    return task
  }
  try {
    // Each on a phone of its own, which has to read the code: that takes now more, now less.
    const value = await minimum(7, open)
    return [{ name: 'Longest task while the photo picker opens', value, unit: 'ms', limit: 50 }]
  } finally {
    await app.close()
  }
}
