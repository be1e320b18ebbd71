/*
 * Measures whether work in a conversation grows with its length, and how smooth scrolling and
 * typing are. Opening is measured in the full app, with messages stored in the browser. The rest
 * uses a smaller page from `servePage`, which the code controls through global objects in that
 * page. Short and long conversations take turns within each round, so that slow changes in the
 * machine's load affect both sides of a ratio.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { fillStoredConversation } from '../e2e/fillStoredConversation'
import { signIn } from '../e2e/signIn'
import type { Benchmark, Measurement } from './Benchmark'
import { cpuTimeOnPhone } from './cpuTimeOnPhone'
import { throttleCpuToPhone } from './hostCpu'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { measureMedian, measureMedians, medianOf } from './median'
import type * as Pages from './pages/conversation'
import { servePage } from './servePage'

/**
 * These objects exist only in the served page, so they can be used only in functions passed to
 * `evaluate`.
 */
declare const conversation: typeof Pages.conversation
declare const plainPage: typeof Pages.plainPage

/** Opening a conversation, receiving messages, scrolling and typing. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    return [...(await benchmarkOpening(phone)), ...(await benchmarkMessages(phone))]
  } finally {
    await phone.close()
  }
}

async function benchmarkOpening(phone: BrowserContext): Promise<Measurement[]> {
  const setupPage = await phone.newPage()
  await signIn(setupPage)
  const [short, long] = ['Sunday Supper', 'Lisbon in May']
  await fillStoredConversation(setupPage, short, 50)
  await fillStoredConversation(setupPage, long, 10_000)
  await setupPage.close()
  // Shares the context's storage with the setup page, so it is signed in and finds both
  // conversations, but it starts with nothing left in memory from filling them.
  const page = await phone.newPage()
  await page.goto('/')
  await page.getByRole('heading', { name: short }).waitFor()
  // Opens each conversation once without keeping the time, so that work done only on the first
  // visit doesn't distort the samples.
  for (const name of [short, long]) await cpuTimeOfFirstScreen(page, name)
  const [shortTime, longTime] = await measureMedians(9, async () => [
    await cpuTimeOfFirstScreen(page, short),
    await cpuTimeOfFirstScreen(page, long),
  ])
  await page.close()
  return [
    { name: 'CPU time until the first screen, 50 messages', value: shortTime, unit: 'ms' },
    { name: 'CPU time until the first screen, 10,000 messages', value: longTime, unit: 'ms' },
    { name: 'Ratio, 10,000 to 50 messages', value: longTime / shortTime, unit: '×', limit: 1.2 },
  ]
}

async function cpuTimeOfFirstScreen(page: Page, group: string): Promise<number> {
  // Lets work left over from the previous step finish before CPU time is counted.
  await page.waitForTimeout(1000)
  const cpuMs = await cpuTimeOnPhone(page, () =>
    page.evaluate(async (group) => {
      const row = [...document.querySelectorAll('h3')].find(({ textContent }) => textContent === group)!
      row.click()
      // Checks once per frame until a message is there. The timeout after it gives that frame a
      // chance to be drawn within the measured time.
      while (!document.querySelector('[data-message] article')) await new Promise(requestAnimationFrame)
      await new Promise((resolve) => setTimeout(resolve))
    }, group),
  )
  await page.waitForTimeout(400)
  await page.evaluate(() => history.back())
  // The old messages must be gone before the next call, or its loop would find them and stop at
  // once.
  await page.locator('[data-route="/GroupChatMessagePage"]').waitFor({ state: 'detached' })
  return cpuMs
}

async function benchmarkMessages(phone: BrowserContext): Promise<Measurement[]> {
  const app = await servePage('conversation')
  const open = async (count: number) => {
    const page = await phone.newPage()
    await page.goto(app.url)
    await page.evaluate((count) => conversation.open(count), count)
    return page
  }
  try {
    const [short, long] = [await open(50), await open(2000)]
    const cpuTimePerMessage = async (page: Page) => {
      // Pages in the background only render once a second.
      await page.bringToFront()
      // Divides by the 20 messages of a batch, because a single one takes too little time to
      // measure well: 90 ms would be 4.5 ms each.
      return (await cpuTimeOnPhone(page, () => page.evaluate(() => conversation.receiveMessages(20)))) / 20
    }
    const [shortTime, longTime] = await measureMedians(7, async () => [
      await cpuTimePerMessage(short),
      await cpuTimePerMessage(long),
    ])
    await long.bringToFront()
    // Keeps the lowest of three runs, as other load on the machine tends to lengthen tasks.
    // Streaming and scrolling start together, so they compete for the page's main thread.
    const longestTask = await measureMinimum(3, () =>
      longestTaskOnPhone(long, () =>
        Promise.all([long.evaluate(() => conversation.streamAnswer()), scrollUpAndDown(long)]),
      ),
    )
    await short.bringToFront()
    // Comes after the samples of the short conversation, because the plain rows are measured in
    // the same page.
    await short.evaluate(() => plainPage.open())
    const plainTime = await measureMedian(5, () =>
      cpuTimeOnPhone(short, () => short.evaluate(() => plainPage.appendRows(20))),
    )
    const plainTimePerRow = plainTime / 20
    await long.bringToFront()
    // Typing is measured in elapsed time, not CPU time, so the page itself has to be slowed down
    // first.
    await throttleCpuToPhone(long)
    const typingDelay = await measureTypingDelay(long)
    return [
      { name: 'CPU time for a new message, 50 loaded', value: shortTime, unit: 'ms' },
      { name: 'CPU time for a new message, 2,000 loaded', value: longTime, unit: 'ms' },
      { name: 'Ratio, 2,000 to 50 loaded', value: longTime / shortTime, unit: '×', limit: 1.2 },
      { name: 'CPU time for the same row on a plain page', value: plainTimePerRow, unit: 'ms' },
      { name: 'Ratio, app to plain page', value: shortTime / plainTimePerRow, unit: '×' },
      {
        name: 'Longest task, scrolling while an answer streams in',
        value: longestTask,
        unit: 'ms',
        limit: 50,
      },
      { name: 'From a key press to the letter on the screen', value: typingDelay, unit: 'ms', limit: 32 },
    ]
  } finally {
    await app.close()
  }
}

/** Time from a key press to the next frame, in steps of 8 ms. Browsers report nothing below 16 ms. */
async function measureTypingDelay(page: Page): Promise<number> {
  await page.getByRole('textbox').focus()
  // Returns a handle, so the array stays in the page and the observer can go on adding to it while
  // the text is typed.
  const loggedTimes = await page.evaluateHandle(() => {
    const times: number[] = []
    const observer = new PerformanceObserver((list) => {
      for (const { name, duration } of list.getEntries()) if (name === 'keydown') times.push(duration)
    })
    observer.observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    return times
  })
  const text = 'we could take the slow train'
  await page.keyboard.type(text, { delay: 80 })
  const slowTimes = await loggedTimes.jsonValue()
  // Key presses that were too fast to be reported count as 16 ms. If 10 of the 28 letters are
  // logged, 18 values of 16 are added and the median is 16. Without them, only the slow presses
  // would count.
  return medianOf([...slowTimes, ...Array(text.length - slowTimes.length).fill(16)])
}

async function scrollUpAndDown(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  // Positive distances scroll up to older messages, negative ones back down. The gestures run one
  // after another and cover 12,600 pixels, about 6 seconds at this speed.
  for (const yDistance of [900, 1500, -700, 2500, -1200, 1800, -4000]) {
    await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 400, yDistance, speed: 2000 })
  }
}
