import type { Page } from '@playwright/test'
import { machine } from './machine'

/**
 * How many milliseconds of a phone's processor the page takes for it, whatever else the machine does. To be asked of a
 * page that isn't slowed.
 */
export async function cpuTimeOf(page: Page, act: () => Promise<unknown>): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () => {
    const { metrics } = await browser.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const before = await busy()
  await act()
  const cost = (await busy()) - before
  await browser.detach()
  return cost * machine.speedOverPhone
}
