import type { BrowserContext, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import { framesOfScrolling } from '../e2e/traceWhile'
import { waitForOfflineCache } from '../e2e/waitForOfflineCache'
import { addStoredGroups } from './addStoredGroups'
import type { Benchmark } from './Benchmark'
import { cpuTimeOnPhone } from './cpuTimeOnPhone'
import { throttleCpuToPhone } from './hostCpu'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { measureMedian, measureMedians } from './median'

/** The list of chats with 500 groups and 200,000 stored messages, compared to a few groups. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const [largePhone, smallPhone, senderPhone] = [await newContext(), await newContext(), await newContext()]
  const ana = await openHome(largePhone, 'ana@zorvi.test')
  await addStoredGroups(ana, 500, 400)
  await ana.close()
  await openHome(smallPhone, 'chloe@zorvi.test').then((page) => page.close())
  // By the third start, the browser has cached the compiled code, and the app has cached the top of the list.
  for (let start = 1; start <= 3; start++)
    for (const phone of [largePhone, smallPhone]) await timeToList(phone, 2000)
  const [largeTime, smallTime] = await measureMedians(9, async () => [
    await timeToList(largePhone),
    await timeToList(smallPhone),
  ])
  const largePage = await largePhone.newPage()
  await largePage.goto('/')
  await rows(largePage).first().waitFor()
  const longestTask = await measureMinimum(5, () => measureSwipe(largePage, longestTaskOnPhone))

  const smallPage = await smallPhone.newPage()
  await smallPage.goto('/')
  await rows(smallPage).first().waitFor()
  const ben = await openHome(senderPhone, 'ben@zorvi.test')
  await rows(ben).filter({ hasText: 'Lisbon in May' }).click()
  const largeMessageTime = await cpuTimePerMessage(ben, largePage)
  const smallMessageTime = await cpuTimePerMessage(ben, smallPage)
  await throttleCpuToPhone(largePage)
  const droppedFrames = await measureMedian(5, () => measureSwipe(largePage, droppedFramesWhile))
  for (const phone of [largePhone, smallPhone, senderPhone]) await phone.close()
  return [
    { name: 'From the first script to a list of 500 groups', value: largeTime, unit: 'ms' },
    { name: 'From the first script to a list of a few groups', value: smallTime, unit: 'ms' },
    { name: 'Ratio, 500 to a few groups', value: largeTime / smallTime, unit: '×', limit: 1.3 },
    { name: 'Longest task while 500 groups scroll by', value: longestTask, unit: 'ms', limit: 50 },
    {
      name: 'Dropped frames while 500 groups scroll by, of 180',
      value: droppedFrames,
      unit: 'frames',
      limit: 5,
    },
    { name: 'CPU time for a new message, 500 groups', value: largeMessageTime, unit: 'ms' },
    { name: 'CPU time for a new message, a few groups', value: smallMessageTime, unit: 'ms' },
  ]
}

const rows = (page: Page) => page.getByRole('listitem')

async function openHome(phone: BrowserContext, email: string): Promise<Page> {
  const page = await phone.newPage()
  await signIn(page, email)
  await rows(page).first().waitFor()
  await waitForOfflineCache(page)
  return page
}

/**
 * Time from the first script until the list shows. Measured by the page itself, because the first call from Playwright
 * would keep it busy for a while.
 */
async function timeToList(phone: BrowserContext, closeDelay = 0): Promise<number> {
  const page = await phone.newPage()
  await page.addInitScript(() => {
    const timer = setInterval(() => {
      if (!document.querySelector('li[data-id]')) return
      clearInterval(timer)
      const scripts = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'))
      console.log('list', performance.now() - (scripts[0] as PerformanceResourceTiming).responseEnd)
    }, 4)
  })
  const logged = page.waitForEvent('console', (message) => message.text().startsWith('list '))
  await page.goto('/')
  const time = Number((await logged).text().slice('list '.length))
  await page.waitForTimeout(closeDelay)
  await page.close()
  return time
}

/** Measures a fast swipe of three seconds, and then returns to the top. */
async function measureSwipe(page: Page, measure: typeof longestTaskOnPhone): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  const value = await measure(page, () =>
    browser.send('Input.synthesizeScrollGesture', { x: 200, y: 600, yDistance: -12_000, speed: 4000 }),
  )
  await page.evaluate(() => document.querySelector('ul')!.scrollIntoView())
  await page.waitForTimeout(1000)
  return value
}

/** Counts the frames in which the list got stuck or wasn't fully painted. */
async function droppedFramesWhile(page: Page, scroll: () => Promise<unknown>): Promise<number> {
  const frames = await framesOfScrolling(page, scroll)
  if (frames.length === 0) throw new Error('The list hasn’t scrolled')
  return frames.filter((frame) => frame.affects_smoothness || frame.has_missing_content).length
}

/** CPU time for receiving a message. Doesn't access the recipient's page meanwhile, because that would add to it. */
async function cpuTimePerMessage(sender: Page, recipient: Page): Promise<number> {
  const send = async (text: string) => {
    await sender.getByRole('textbox', { name: 'Message' }).fill(text)
    await sender.getByRole('button', { name: 'Send', exact: true }).click()
    await sender.waitForTimeout(150)
  }
  await send('Are you there')
  await rows(recipient).filter({ hasText: 'Are you there' }).waitFor()
  // Collect the garbage of the swipes first, because that takes as long as all the messages and would count as theirs.
  await recipient.requestGC()
  const count = 20
  const cpuMs = await cpuTimeOnPhone(recipient, async () => {
    for (let message = 1; message <= count; message++) await send(`Number ${message}`)
  })
  await rows(recipient)
    .filter({ hasText: `Number ${count}` })
    .waitFor()
  return cpuMs / count
}
