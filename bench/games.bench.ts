/*
 * Runs three benchmarks one after the other in a single phone context and joins their results into
 * one list. The first one signs in, and the catalog benchmark relies on that session, so their
 * order matters. Times are taken on pages of the real app, whereas memory is measured on a
 * separately served page that can be filled with messages directly.
 */
import { execFileSync } from 'node:child_process'
import type { BrowserContext, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark, Measurement } from './Benchmark'
import { throttleCpuToPhone } from './hostCpu'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { measureMedian } from './median'
import type * as Pages from './pages/game'
import { servePage } from './servePage'

/**
 * Only a type on this side. The value exists in the served page, so it can be used only within
 * functions passed to `evaluate`.
 */
declare const game: typeof Pages.game

/** Opening a story game, scrolling through the catalog, and the memory of a long game. */
export const benchmark: Benchmark = async ({ newContext }) => {
  // Requests that a service worker handles could bypass `page.route`, which the catalog benchmark
  // needs.
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    return [await benchmarkOpening(phone), ...(await benchmarkCatalog(phone)), await benchmarkMemory(phone)]
  } finally {
    await phone.close()
  }
}

async function benchmarkOpening(phone: BrowserContext): Promise<Measurement> {
  const setupPage = await phone.newPage()
  await signIn(setupPage)
  // The first tap creates the game. From then on, the card reopens it.
  await storyCard(setupPage).click()
  await setupPage.getByRole('paragraph').filter({ hasText: 'What do you take' }).first().waitFor()
  await setupPage.close()
  const page = await phone.newPage()
  await page.goto('/')
  await storyCard(page).waitFor()
  // Throttled only once the card shows, so that loading the home page isn't slowed down.
  await throttleCpuToPhone(page)
  await page.waitForTimeout(3000)
  // This run isn't counted, which keeps the one-time costs of a first opening out of the median.
  await timeToFirstScreen(page)
  const value = await measureMedian(9, () => timeToFirstScreen(page))
  await page.close()
  return { name: 'From tapping a card to the game’s first screen', value, unit: 'ms', limit: 400 }
}

const storyCard = (page: Page) => page.getByRole('button', { name: 'The Light at Grey Point' }).first()
const gamePage = '[data-route="/GroupChatGamePage"]'

/**
 * Needs the home page with its card, and leaves the page there again for the next run. The click
 * and the clock are both inside the page, so Playwright's round trips don't count.
 */
async function timeToFirstScreen(page: Page): Promise<number> {
  const cardElement = await storyCard(page).elementHandle()
  const time = await page.evaluate(
    async ([cardElement, gamePage]) => {
      const start = performance.now()
      ;(cardElement as HTMLElement).click()
      // Looks once per frame, so the result is only as fine as the frame rate.
      while (!document.querySelector(`${gamePage} [data-message]`)) await new Promise(requestAnimationFrame)
      // A frame callback runs before its frame is laid out and painted. The timeout lets that work
      // finish before the clock stops.
      await new Promise((resolve) => setTimeout(resolve))
      return performance.now() - start
    },
    [cardElement, gamePage] as const,
  )
  await page.waitForTimeout(400)
  await page.evaluate(() => history.back())
  // If the old game were still in the document, the next run would find its messages at once and
  // measure next to nothing.
  await page.locator(gamePage).waitFor({ state: 'detached' })
  return time
}

const [cardCount, cardsPerPage] = [300, 20]

async function benchmarkCatalog(phone: BrowserContext): Promise<Measurement[]> {
  const page = await phone.newPage()
  // Turns the first page of real games into as many pages as the list asks for. A request for page
  // 3 gets the games of page 1, with `-3` added to their ids, so that no two pages share an id.
  await page.route('**/api/group_chat/get_game_list?*', async (route) => {
    const url = new URL(route.request().url())
    const pageNumber = Number(url.searchParams.get('page'))
    url.searchParams.set('page', '1')
    const response = await route.fetch({ url: `${url}` }).then((response) => response.json())
    // Unique URLs, so that the browser loads and decodes images and videos for each card.
    const withUniqueUrl = (value: unknown) =>
      /\.(webp|mp4)$/.test(`${value}`) ? `${value}?${pageNumber}` : value
    const data = response.data.map((game: Record<string, unknown>) => ({
      ...Object.fromEntries(Object.entries(game).map(([key, value]) => [key, withUniqueUrl(value)])),
      game_id: `${game.game_id}-${pageNumber}`,
    }))
    await route.fulfill({
      json: { ...response, data, pagination: { ...response.pagination, total: cardCount } },
    })
  })
  // Lives outside `scroll`, so it keeps the highest count over all the runs.
  let maxPlayingVideos = 0
  const browser = await page.context().newCDPSession(page)
  const scroll = async () => {
    // One swipe for each page of cards: 300 cards at 20 per page make 15 swipes. A negative
    // distance scrolls down.
    for (let shownCount = cardsPerPage; shownCount <= cardCount; shownCount += cardsPerPage) {
      await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 500, yDistance: -2600, speed: 2500 })
      // Videos start playing once the list has stopped scrolling.
      await page.waitForTimeout(1500)
      maxPlayingVideos = Math.max(
        maxPlayingVideos,
        await page.locator('[data-route="/GameCenter"] [data-moving]').count(),
      )
    }
  }
  const longestTask = await measureMinimum(3, async () => {
    // Reload each time, because the task should include receiving the cards from the back end.
    await page.goto('/')
    await page.getByText('More', { exact: true }).first().click()
    await page.locator('[data-route="/GameCenter"] [data-game]').first().waitFor()
    // Keeps the work of opening the catalog out of the measured task.
    await page.waitForTimeout(2000)
    return longestTaskOnPhone(page, scroll)
  })
  // The same limits as in `getPhoneMaxConcurrentPlayers`.
  const videoLimit = await page.evaluate(() => {
    // Browsers that don't report their memory count as 8 GB, which allows 6 videos. With 4 GB the
    // limit is 2, so 3 playing videos would give 1.5 and exceed the benchmark's limit of 1.
    const { deviceMemory = 8 } = navigator as { deviceMemory?: number }
    return deviceMemory < 4 ? 1 : deviceMemory < 6 ? 2 : deviceMemory < 8 ? 3 : 6
  })
  await page.close()
  return [
    {
      name: `Longest task while ${cardCount} game cards scroll by`,
      value: longestTask,
      unit: 'ms',
      limit: 50,
    },
    {
      name: 'Playing videos, relative to what the phone can take',
      value: maxPlayingVideos / videoLimit,
      unit: '×',
      limit: 1,
    },
  ]
}

async function benchmarkMemory(phone: BrowserContext): Promise<Measurement> {
  const app = await servePage('game')
  try {
    const page = await phone.newPage()
    await page.goto(app.url)
    await page.evaluate(() => game.open())
    // Five minutes are a twelfth of an hour, and 1000 / 12 is about 83.
    const [messagesIn5Minutes, messagesInAnHour, messagesPerImage] = [83, 1000, 17]
    await page.evaluate(([count, perImage]) => game.addMessages(count, perImage), [
      messagesIn5Minutes,
      messagesPerImage,
    ] as const)
    // The baseline already contains a short game, so the ratio shows growth with length and not
    // the cost of opening a game.
    const before = await memoryOf(phone, page)
    // Adds only the missing 917 messages, for 1000 in total.
    await page.evaluate(([count, perImage]) => game.addMessages(count, perImage), [
      messagesInAnHour - messagesIn5Minutes,
      messagesPerImage,
    ] as const)
    return {
      name: 'Memory of a game after 1 h, relative to 5 min',
      value: (await memoryOf(phone, page)) / before,
      unit: '×',
      limit: 1.2,
    }
  } finally {
    await app.close()
  }
}

/** Memory of the largest renderer process after garbage collection, in kB. */
async function memoryOf(phone: BrowserContext, page: Page): Promise<number> {
  await page.waitForTimeout(3000)
  const browser = await phone.browser()!.newBrowserCDPSession()
  // Garbage would otherwise count as memory of the game. Collecting it needs a session of the
  // page, while the process list comes from the browser's own session.
  await (await phone.newCDPSession(page)).send('HeapProfiler.collectGarbage')
  // Critical memory pressure makes the browser drop caches that it could do without. The pause
  // after it gives the processes time to release the memory.
  await browser.send('Memory.simulatePressureNotification', { level: 'critical' })
  await page.waitForTimeout(3000)
  const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
  const processIds = processInfo.flatMap(({ id, type }) => (type === 'renderer' ? id : []))
  await browser.detach()
  // The empty header after `rss=` leaves nothing but numbers in the output. The process ids are
  // looked up locally, so the browser must run on this machine.
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', processIds.join()], { encoding: 'utf8' })
  // Other pages can have renderers too, so the largest stands for the game: sizes of 90000 and
  // 210000 give 210000.
  return Math.max(...sizes.trim().split(/\s+/).map(Number))
}
