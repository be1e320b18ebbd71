import type { Page } from '@playwright/test'
import { hostCpu } from './hostCpu'

/**
 * CPU time that the page uses during `action`, in ms on a phone. Other load on the machine doesn't matter. The page
 * must not be throttled.
 */
export async function cpuTimeOnPhone(page: Page, action: () => Promise<unknown>): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' })
  const totalCpuMs = async () => {
    const { metrics } = await browser.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const before = await totalCpuMs()
  await action()
  const cpuMs = (await totalCpuMs()) - before
  await browser.detach()
  return cpuMs * hostCpu.speedOverPhone
}
