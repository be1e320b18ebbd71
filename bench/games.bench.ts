import { execFileSync } from 'node:child_process'
import type { BrowserContext, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark, Measurement } from './Benchmark'
import { longestTaskWhile } from './longestTaskWhile'
import { throttleToPhone } from './machine'
import { median } from './median'
import { minimum } from './minimum'
import type * as Pages from './pages/game'
import { servePage } from './servePage'

declare const game: typeof Pages.game

/** Story games, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    return [await benchmarkOpening(phone), ...(await benchmarkCatalogue(phone)), await benchmarkMemory(phone)]
  } finally {
    await phone.close()
  }
}

async function benchmarkOpening(phone: BrowserContext): Promise<Measurement> {
  const card = '[aria-label="The Light at Grey Point"]'
  const before = await phone.newPage()
  await signIn(before)
  // The first tap makes the game; from then on its card leads back into it.
  await before.locator(card).first().click()
  await before.getByRole('paragraph').filter({ hasText: 'What do you take' }).first().waitFor()
  await before.close()
  const page = await phone.newPage()
  await page.goto('/')
  await page.locator(card).first().waitFor()
  await throttleToPhone(page)
  await page.waitForTimeout(3000)
  await timeToFirstScreen(page, card)
  const value = await median(9, () => timeToFirstScreen(page, card))
  await page.close()
  return { name: 'From the tap on a card to the game’s first screen', value, unit: 'ms', limit: 400 }
}

const gamePage = '[data-route="/GroupChatGamePage"]'

async function timeToFirstScreen(page: Page, card: string): Promise<number> {
  const place = await page.locator(card).first().elementHandle()
  const time = await page.evaluate(
    async ([place, room]) => {
      const start = performance.now()
      ;(place as HTMLElement).click()
      while (!document.querySelector(`${room} [data-message]`)) await new Promise(requestAnimationFrame)
      await new Promise((painted) => setTimeout(painted))
      return performance.now() - start
    },
    [place, gamePage] as const,
  )
  await page.waitForTimeout(400)
  await page.evaluate(() => history.back())
  await page.locator(gamePage).waitFor({ state: 'detached' })
  return time
}

const [cards, cardsPerPage] = [300, 20]

async function benchmarkCatalogue(phone: BrowserContext): Promise<Measurement[]> {
  const page = await phone.newPage()
  await page.route('**/api/group_chat/get_game_list?*', async (route) => {
    const address = new URL(route.request().url())
    const number = Number(address.searchParams.get('page'))
    address.searchParams.set('page', '1')
    const answer = await route.fetch({ url: `${address}` }).then((reply) => reply.json())
    // Each has pictures of its own, as far as the phone can know.
    const own = (value: unknown) => (/\.(webp|mp4)$/.test(`${value}`) ? `${value}?${number}` : value)
    const data = answer.data.map((game: Record<string, unknown>) => ({
      ...Object.fromEntries(Object.entries(game).map(([key, value]) => [key, own(value)])),
      game_id: `${game.game_id}-${number}`,
    }))
    await route.fulfill({ json: { ...answer, data, pagination: { ...answer.pagination, total: cards } } })
  })
  let mostMoving = 0
  const browser = await page.context().newCDPSession(page)
  const scroll = async () => {
    for (let seen = cardsPerPage; seen <= cards; seen += cardsPerPage) {
      await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 500, yDistance: -2600, speed: 2500 })
      // They begin to move when the list has come to rest.
      await page.waitForTimeout(1500)
      mostMoving = Math.max(
        mostMoving,
        await page.locator('[data-route="/GameCenter"] [data-moving]').count(),
      )
    }
  }
  const task = await minimum(3, async () => {
    // Anew each time: the cards come from the back end meanwhile.
    await page.goto('/')
    await page.getByText('More', { exact: true }).first().click()
    await page.locator('[data-route="/GameCenter"] [data-game]').first().waitFor()
    await page.waitForTimeout(2000)
    return longestTaskWhile(page, scroll)
  })
  const allowance = await page.evaluate(() => {
    const { deviceMemory = 8 } = navigator as { deviceMemory?: number }
    return deviceMemory < 4 ? 1 : deviceMemory < 6 ? 2 : deviceMemory < 8 ? 3 : 6
  })
  await page.close()
  return [
    { name: `Longest task while ${cards} game cards scroll by`, value: task, unit: 'ms', limit: 50 },
    { name: 'Moving cards, to what the phone can bear', value: mostMoving / allowance, unit: '×', limit: 1 },
  ]
}

async function benchmarkMemory(phone: BrowserContext): Promise<Measurement> {
  const app = await servePage('game')
  try {
    const page = await phone.newPage()
    await page.goto(app.url)
    await page.evaluate(() => game.open())
    const [fiveMinutes, hour, perPicture] = [83, 1000, 17]
    await page.evaluate(([count, each]) => game.addMessages(count, each), [fiveMinutes, perPicture] as const)
    const before = await memoryOf(phone, page)
    await page.evaluate(([count, each]) => game.addMessages(count, each), [
      hour - fiveMinutes,
      perPicture,
    ] as const)
    return {
      name: 'Memory of a game after an hour, to five minutes',
      value: (await memoryOf(phone, page)) / before,
      unit: '×',
      limit: 1.2,
    }
  } finally {
    await app.close()
  }
}

/** What the largest page of the phone can't do without, when the browser has tidied up. */
async function memoryOf(phone: BrowserContext, page: Page): Promise<number> {
  await page.waitForTimeout(3000)
  const browser = await phone.browser()!.newBrowserCDPSession()
  await (await phone.newCDPSession(page)).send('HeapProfiler.collectGarbage')
  await browser.send('Memory.simulatePressureNotification', { level: 'critical' })
  await page.waitForTimeout(3000)
  const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
  const pages = processInfo.flatMap(({ id, type }) => (type === 'renderer' ? id : []))
  await browser.detach()
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', pages.join()], { encoding: 'utf8' })
  return Math.max(...sizes.trim().split(/\s+/).map(Number))
}
