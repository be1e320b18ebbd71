import type { Page } from '@playwright/test'

/** From now on the page has a phone's processor: so many times slower than this machine's. */
export async function slowProcessor(page: Page, rate: number): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate })
}
