import type { Benchmark } from './Benchmark'
import { longestTaskWhile } from './longestTaskWhile'
import { median } from './median'
import { servePage } from './servePage'

/** Photos that have no small copy yet, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newPhone }) => {
  const app = await servePage('picker')
  const open = async () => {
    const phone = await newPhone({ serviceWorkers: 'block' })
    const page = await phone.newPage()
    await page.goto(app.address)
    await page.getByText('Choose').waitFor()
    const task = await longestTaskWhile(page, async () => {
      await page.getByText('Choose').tap()
      await page.locator('img[src^="blob:"]').nth(23).waitFor()
    })
    await phone.close()
    return task
  }
  try {
    const value = await median(3, open)
    return [{ name: 'Longest task while the photo picker opens', value, unit: 'ms', limit: 50 }]
  } finally {
    await app.close()
  }
}
