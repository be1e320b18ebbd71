import type { Page } from '@playwright/test'
import { fillStoredConversation } from '../e2e/fillStoredConversation'
import { signIn } from '../e2e/signIn'
import { waitForOfflineCache } from '../e2e/waitForOfflineCache'
import type { Benchmark } from './Benchmark'
import { throttleCpuToPhone } from './hostCpu'
import { measureMedians } from './median'

/** How soon conversations open after a tap: the first one after starting the app, and the next one. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext()
  const groupNames = ['Sunday Supper', 'Lisbon in May'] as const
  const page = await phone.newPage()
  await signIn(page)
  for (const group of groupNames) await fillStoredConversation(page, group, 500)
  await waitForOfflineCache(page)
  await page.close()

  const measureAfterStart = async () => {
    const page = await phone.newPage()
    await page.goto('/')
    await page.getByRole('heading', { name: groupNames[0] }).waitFor()
    await throttleCpuToPhone(page)
    await page.waitForTimeout(5000)
    const times: [number, number] = [
      await timeFromTap(page, groupNames[0]),
      await timeFromTap(page, groupNames[1]),
    ]
    await page.close()
    return times
  }
  // By the third start, the browser has cached the compiled code.
  for (let start = 1; start <= 2; start++) await measureAfterStart()
  const [first, next] = await measureMedians(7, measureAfterStart)
  return [
    { name: 'From a tap to the latest messages, after a start', value: first, unit: 'ms', limit: 250 },
    { name: 'From a tap to the latest messages, second tap', value: next, unit: 'ms', limit: 150 },
  ]
}

/**
 * Time from lifting the finger until the messages are painted. The finger stays on the row as long as in a real tap.
 */
async function timeFromTap(page: Page, group: string): Promise<number> {
  const row = await page.getByRole('heading', { name: group }).boundingBox()
  const measurement = await page.evaluateHandle(() => {
    const timeUntilShown = async (start: number) => {
      // The page may have been prerendered while the finger was down, so wait for any change.
      const hasMessages = () =>
        document.querySelector('[data-route="/GroupChatMessagePage"] [data-message] article')
      await new Promise<void>((resolve) => {
        const observer = new MutationObserver(() => {
          if (!hasMessages()) return
          observer.disconnect()
          resolve()
        })
        observer.observe(document.body, { attributes: true, childList: true, subtree: true })
      })
      await new Promise(requestAnimationFrame)
      // Runs right after the frame.
      await scheduler.postTask(() => {}, { priority: 'user-blocking' })
      return performance.now() - start
    }
    return {
      // In an object, because `evaluateHandle` would wait for a promise.
      shown: new Promise<number>((resolve) => {
        // Start at the event's own timestamp, because the page may be too busy to handle it right away.
        addEventListener('pointerup', ({ timeStamp }) => resolve(timeUntilShown(timeStamp)), {
          capture: true,
          once: true,
        })
      }),
    }
  })
  const touch = await page.context().newCDPSession(page)
  const touchPoints = [{ x: row!.x + 20, y: row!.y + 8 }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await page.waitForTimeout(70)
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  const value = await measurement.evaluate(({ shown }) => shown)
  await page.waitForTimeout(1000)
  await page.evaluate(() => history.back())
  await page.locator('[data-route="/GroupChatMessagePage"]').waitFor({ state: 'detached' })
  return value
}
