import type { BrowserContext } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark } from './Benchmark'
import { least } from './least'
import { machine } from './machine'

/** What a page does that nobody touches: a phone pays for it with its battery. */
export const benchmark: Benchmark = async ({ newPhone }) => {
  const phone = await newPhone()
  const page = await phone.newPage()
  await signIn(page)
  await page.locator('[data-route="/MainTabPage"] video[data-shown]').first().waitFor()
  const home = await shareOfCore(phone)
  await page.getByRole('heading', { name: 'Lisbon in May' }).click()
  await page.locator('[data-route="/GroupChatMessagePage"] [data-message]').first().waitFor()
  const conversation = await shareOfCore(phone)
  await phone.close()
  return [
    { name: 'Work of the home page while nobody touches it', value: home, unit: '%', limit: 100 },
    { name: 'Work of an open conversation meanwhile', value: conversation, unit: '%', limit: 20 },
  ]
}

/** Of one of a phone's, in all parts of the browser. It draws without a graphics card here, which costs more. */
async function shareOfCore(phone: BrowserContext): Promise<number> {
  const [page] = phone.pages().slice(-1)
  const browser = await phone.browser()!.newBrowserCDPSession()
  const busy = async () => {
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
  // What follows an opening is over then.
  await page!.waitForTimeout(8000)
  const share = await least(3, async () => {
    const [start, before] = [performance.now(), await busy()]
    await page!.waitForTimeout(3000)
    return ((await busy()) - before) / ((performance.now() - start) / 1000)
  })
  await browser.detach()
  return share * 100 * machine.pace
}
