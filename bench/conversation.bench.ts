import type { BrowserContext, Page } from '@playwright/test'
import { fillConversation } from '../e2e/fillConversation'
import { signIn } from '../e2e/signIn'
import type { Benchmark, Measurement } from './Benchmark'
import { cpuTimeOf } from './cpuTimeOf'
import { longestTaskWhile } from './longestTaskWhile'
import { throttleToPhone } from './machine'
import { median, medianOf, medians } from './median'
import { minimum } from './minimum'
import type * as Pages from './pages/conversation'
import { servePage } from './servePage'

declare const talk: typeof Pages.talk
declare const bare: typeof Pages.bare

/** A conversation, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    return [...(await benchmarkOpening(phone)), ...(await benchmarkMessages(phone))]
  } finally {
    await phone.close()
  }
}

async function benchmarkOpening(phone: BrowserContext): Promise<Measurement[]> {
  const before = await phone.newPage()
  await signIn(before)
  const [short, long] = ['Sunday Supper', 'Lisbon in May']
  await fillConversation(before, short, 50)
  await fillConversation(before, long, 10_000)
  await before.close()
  const page = await phone.newPage()
  await page.goto('/')
  await page.getByRole('heading', { name: short }).waitFor()
  for (const name of [short, long]) await costOfFirstScreen(page, name)
  const [few, many] = await medians(9, async () => [
    await costOfFirstScreen(page, short),
    await costOfFirstScreen(page, long),
  ])
  await page.close()
  return [
    { name: 'Work for the first screen, with 50 messages', value: few, unit: 'ms' },
    { name: 'The same with 10,000', value: many, unit: 'ms' },
    { name: 'The second to the first', value: many / few, unit: '×', limit: 1.2 },
  ]
}

async function costOfFirstScreen(page: Page, group: string): Promise<number> {
  await page.waitForTimeout(1000)
  const cost = await cpuTimeOf(page, () =>
    page.evaluate(async (group) => {
      const row = [...document.querySelectorAll('h3')].find(({ textContent }) => textContent === group)!
      row.click()
      while (!document.querySelector('[data-message] article')) await new Promise(requestAnimationFrame)
      await new Promise((painted) => setTimeout(painted))
    }, group),
  )
  await page.waitForTimeout(400)
  await page.evaluate(() => history.back())
  await page.locator('[data-route="/GroupChatMessagePage"]').waitFor({ state: 'detached' })
  return cost
}

async function benchmarkMessages(phone: BrowserContext): Promise<Measurement[]> {
  const app = await servePage('conversation')
  const open = async (count: number) => {
    const page = await phone.newPage()
    await page.goto(app.url)
    await page.evaluate((count) => talk.open(count), count)
    return page
  }
  try {
    const [short, long] = [await open(50), await open(2000)]
    const arrivalIn = async (page: Page) => {
      // A page behind another one draws only once a second.
      await page.bringToFront()
      return (await cpuTimeOf(page, () => page.evaluate(() => talk.receiveMessages(20)))) / 20
    }
    const [few, many] = await medians(7, async () => [await arrivalIn(short), await arrivalIn(long)])
    await long.bringToFront()
    const task = await minimum(3, () =>
      longestTaskWhile(long, () =>
        Promise.all([long.evaluate(() => talk.streamAnswer()), scrollAbout(long)]),
      ),
    )
    await short.bringToFront()
    await short.evaluate(() => bare.open())
    const plain = await median(5, () => cpuTimeOf(short, () => short.evaluate(() => bare.appendRows(20))))
    await long.bringToFront()
    await throttleToPhone(long)
    const letter = await timeToLetter(long)
    return [
      { name: 'An arriving message, with 50 loaded', value: few, unit: 'ms' },
      { name: 'The same with 2,000', value: many, unit: 'ms' },
      { name: 'The second to the first', value: many / few, unit: '×', limit: 1.2 },
      { name: 'The same row on a bare page', value: plain / 20, unit: 'ms' },
      { name: 'The app to the bare page', value: few / (plain / 20), unit: '×' },
      { name: 'Longest task, scrolling while an answer grows', value: task, unit: 'ms', limit: 50 },
      { name: 'From a key press to its letter', value: letter, unit: 'ms', limit: 32 },
    ]
  } finally {
    await app.close()
  }
}

/** The browser's own measure, up to the frame that shows it, in steps of 8 ms; 16 is the least that it tells. */
async function timeToLetter(page: Page): Promise<number> {
  await page.getByRole('textbox').focus()
  const times = await page.evaluateHandle(() => {
    const times: number[] = []
    const observer = new PerformanceObserver((list) => {
      for (const { name, duration } of list.getEntries()) if (name === 'keydown') times.push(duration)
    })
    observer.observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    return times
  })
  const text = 'we could take the slow train'
  await page.keyboard.type(text, { delay: 80 })
  const slow = await times.jsonValue()
  return medianOf([...slow, ...Array(text.length - slow.length).fill(16)])
}

async function scrollAbout(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  for (const yDistance of [900, 1500, -700, 2500, -1200, 1800, -4000]) {
    await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 400, yDistance, speed: 2000 })
  }
}
