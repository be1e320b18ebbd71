import type { Page } from '@playwright/test'
import { fillConversation } from '../e2e/fillConversation'
import { signIn } from '../e2e/signIn'
import { waitForOfflineCache } from '../e2e/waitForOfflineCache'
import type { Benchmark } from './Benchmark'
import { throttleToPhone } from './machine'
import { medians } from './median'

/** How soon a conversation opens, at a phone’s pace: the first one after a start, and another. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext()
  const groups = ['Sunday Supper', 'Lisbon in May'] as const
  const page = await phone.newPage()
  await signIn(page)
  for (const group of groups) await fillConversation(page, group, 500)
  await waitForOfflineCache(page)
  await page.close()

  const start = async () => {
    const page = await phone.newPage()
    await page.goto('/')
    await page.getByRole('heading', { name: groups[0] }).waitFor()
    await throttleToPhone(page)
    await page.waitForTimeout(5000)
    const times: [number, number] = [await timeFromTap(page, groups[0]), await timeFromTap(page, groups[1])]
    await page.close()
    return times
  }
  // By the third time the browser has kept the app's code in its own form.
  for (let time = 1; time <= 2; time++) await start()
  const [first, next] = await medians(7, start)
  return [
    { name: 'From the tap to the newest messages, after a start', value: first, unit: 'ms', limit: 250 },
    { name: 'The same in the next conversation', value: next, unit: 'ms', limit: 150 },
  ]
}

/** From the moment that the finger is lifted, having lain on the row as long as fingers do. */
async function timeFromTap(page: Page, group: string): Promise<number> {
  const place = await page.getByRole('heading', { name: group }).boundingBox()
  const time = await page.evaluateHandle(() => {
    const shown = async (start: number) => {
      // It may have been drawn before, while the finger lay on the row.
      const isThere = () =>
        document.querySelector('[data-route="/GroupChatMessagePage"] [data-message] article')
      await new Promise<void>((resolve) => {
        const observer = new MutationObserver(() => {
          if (!isThere()) return
          observer.disconnect()
          resolve()
        })
        observer.observe(document.body, { attributes: true, childList: true, subtree: true })
      })
      await new Promise(requestAnimationFrame)
      // The first thing after the frame
      await scheduler.postTask(() => {}, { priority: 'user-blocking' })
      return performance.now() - start
    }
    return {
      shown: new Promise<number>((resolve) => {
        // The finger's own time: the page may be busy when it is lifted.
        addEventListener('pointerup', ({ timeStamp }) => resolve(shown(timeStamp)), {
          capture: true,
          once: true,
        })
      }),
    }
  })
  const touch = await page.context().newCDPSession(page)
  const touchPoints = [{ x: place!.x + 20, y: place!.y + 8 }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await page.waitForTimeout(70)
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  const value = await time.evaluate(({ shown }) => shown)
  await page.waitForTimeout(1000)
  await page.evaluate(() => history.back())
  await page.locator('[data-route="/GroupChatMessagePage"]').waitFor({ state: 'detached' })
  return value
}
