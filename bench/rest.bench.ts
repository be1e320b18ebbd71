import type { Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark } from './Benchmark'
import { minimum } from './minimum'

/** What a page does that nobody touches: a phone pays for it with its battery. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext()
  const page = await phone.newPage()
  await signIn(page)
  await page.locator('[data-route="/MainTabPage"] video[data-shown]').first().waitFor()
  const films = await cpuPercent(page)
  await page.waitForFunction(() => [...document.querySelectorAll('video')].every(({ paused }) => paused))
  const home = await cpuPercent(page)
  await page.getByRole('heading', { name: 'Lisbon in May' }).click()
  await page.locator('[data-route="/GroupChatMessagePage"] [data-message]').first().waitFor()
  const conversation = await cpuPercent(page)
  await phone.close()
  return [
    { name: 'Work of home untouched, while its films play', value: films, unit: '%', limit: 40 },
    { name: 'The same when they rest', value: home, unit: '%', limit: 8 },
    { name: 'Work of an open conversation untouched', value: conversation, unit: '%', limit: 8 },
  ]
}

/** In per cent, of all parts of the browser. A phone's core is slower, but has a graphics card that draws for it. */
async function cpuPercent(page: Page): Promise<number> {
  const browser = await page.context().browser()!.newBrowserCDPSession()
  const busy = async () => {
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
  // What follows an opening is over then.
  await page.waitForTimeout(5000)
  const share = await minimum(3, async () => {
    const [start, before] = [performance.now(), await busy()]
    await page.waitForTimeout(3000)
    return ((await busy()) - before) / ((performance.now() - start) / 1000)
  })
  await browser.detach()
  return share * 100
}
