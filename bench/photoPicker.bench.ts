import type { Benchmark } from './Benchmark'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { servePage } from './servePage'

/** The photo picker with photos that have no thumbnails yet. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('picker')
  const open = async () => {
    const phone = await newContext({ serviceWorkers: 'block' })
    const page = await phone.newPage()
    await page.goto(app.url)
    await page.getByText('Choose').waitFor()
    const longestTask = await longestTaskOnPhone(page, async () => {
      await page.getByText('Choose').tap()
      await page.locator('img[src^="blob:"]').nth(23).waitFor()
    })
    await phone.close()
    return longestTask
  }
  try {
    // Many runs, because each uses a new browser, and the time to compile the code varies.
    const value = await measureMinimum(7, open)
    return [{ name: 'Longest task while the photo picker opens', value, unit: 'ms', limit: 50 }]
  } finally {
    await app.close()
  }
}
