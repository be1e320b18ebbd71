import type { Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark } from './Benchmark'
import { measureMinimum } from './measureMinimum'

/** CPU usage of idle pages, which drains the battery. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext()
  const page = await phone.newPage()
  await signIn(page)
  await page.locator('[data-route="/MainTabPage"] video[data-shown]').first().waitFor()
  const videosPercent = await cpuPercent(page)
  await page.waitForFunction(() => [...document.querySelectorAll('video')].every(({ paused }) => paused))
  const homePercent = await cpuPercent(page)
  await page.getByRole('heading', { name: 'Lisbon in May' }).click()
  await page.locator('[data-route="/GroupChatMessagePage"] [data-message]').first().waitFor()
  const conversationPercent = await cpuPercent(page)
  await phone.close()
  return [
    { name: 'CPU usage of the home page while videos play', value: videosPercent, unit: '%', limit: 40 },
    { name: 'CPU usage of the home page after that', value: homePercent, unit: '%', limit: 8 },
    { name: 'CPU usage of an open conversation', value: conversationPercent, unit: '%', limit: 8 },
  ]
}

/**
 * CPU usage of all the browser's processes, in percent. Phones have a slower CPU, but a GPU that does the rendering.
 */
async function cpuPercent(page: Page): Promise<number> {
  const browser = await page.context().browser()!.newBrowserCDPSession()
  const totalCpuTime = async () => {
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
  // Wait for the work that follows the opening of a page.
  await page.waitForTimeout(5000)
  const usage = await measureMinimum(3, async () => {
    const [start, before] = [performance.now(), await totalCpuTime()]
    await page.waitForTimeout(3000)
    return ((await totalCpuTime()) - before) / ((performance.now() - start) / 1000)
  })
  await browser.detach()
  return usage * 100
}
