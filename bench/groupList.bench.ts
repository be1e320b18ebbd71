import type { BrowserContext, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import { framesOfScrolling } from '../e2e/traceWhile'
import { waitForOfflineCache } from '../e2e/waitForOfflineCache'
import type { Benchmark } from './Benchmark'
import { cpuTimeOf } from './cpuTimeOf'
import { fillGroups } from './fillGroups'
import { longestTaskWhile } from './longestTaskWhile'
import { throttleToPhone } from './machine'
import { median, medians } from './median'
import { minimum } from './minimum'

/** The home page of somebody with 500 groups and 200,000 messages on the phone, and of somebody with a few. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const [large, small, other] = [await newContext(), await newContext(), await newContext()]
  const ana = await open(large, 'ana@zorvi.test')
  await fillGroups(ana, 500, 400)
  await ana.close()
  await open(small, 'chloe@zorvi.test').then((page) => page.close())
  // By the third time the browser has kept the app's code in its own form, and the app what stands on top.
  for (let time = 1; time <= 3; time++) for (const phone of [large, small]) await timeToList(phone, 2000)
  const [opened, openedFew] = await medians(9, async () => [await timeToList(large), await timeToList(small)])
  const list = await large.newPage()
  await list.goto('/')
  await rows(list).first().waitFor()
  const scrolling = await minimum(5, () => measureSwipe(list, longestTaskWhile))

  const chloe = await small.newPage()
  await chloe.goto('/')
  await rows(chloe).first().waitFor()
  const ben = await open(other, 'ben@zorvi.test')
  await rows(ben).filter({ hasText: 'Lisbon in May' }).click()
  const many = await costOfMessages(ben, list)
  const few = await costOfMessages(ben, chloe)
  await throttleToPhone(list)
  const lost = await median(5, () => measureSwipe(list, lostFramesWhile))
  for (const phone of [large, small, other]) await phone.close()
  return [
    { name: 'Until 500 groups show, from the first script on', value: opened, unit: 'ms' },
    { name: 'The same with a few', value: openedFew, unit: 'ms' },
    { name: 'The first to the second', value: opened / openedFew, unit: '×', limit: 1.3 },
    { name: 'Longest task while they scroll by', value: scrolling, unit: 'ms', limit: 50 },
    { name: 'Frames lost meanwhile, of 180', value: lost, unit: 'frames', limit: 5 },
    { name: 'Work for an arriving message, with 500 groups', value: many, unit: 'ms' },
    { name: 'The same with a few', value: few, unit: 'ms' },
  ]
}

const rows = (page: Page) => page.getByRole('listitem')

async function open(phone: BrowserContext, email: string): Promise<Page> {
  const page = await phone.newPage()
  await signIn(page, email)
  await rows(page).first().waitFor()
  await waitForOfflineCache(page)
  return page
}

/** The page tells it by itself: its first question from outside keeps it busy for a while. */
async function timeToList(phone: BrowserContext, stay = 0): Promise<number> {
  const page = await phone.newPage()
  await page.addInitScript(() => {
    const timer = setInterval(() => {
      if (!document.querySelector('li[data-id]')) return
      clearInterval(timer)
      const scripts = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'))
      console.log('list', performance.now() - (scripts[0] as PerformanceResourceTiming).responseEnd)
    }, 4)
  })
  const told = page.waitForEvent('console', (message) => message.text().startsWith('list '))
  await page.goto('/')
  const time = Number((await told).text().slice('list '.length))
  await page.waitForTimeout(stay)
  await page.close()
  return time
}

/** Three seconds of a fast swipe, and back to the top. */
async function measureSwipe(page: Page, measure: typeof longestTaskWhile): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  const value = await measure(page, () =>
    browser.send('Input.synthesizeScrollGesture', { x: 200, y: 600, yDistance: -12_000, speed: 4000 }),
  )
  await page.evaluate(() => document.querySelector('ul')!.scrollIntoView())
  await page.waitForTimeout(1000)
  return value
}

/** Those in which the list stood still on the screen, or was not painted yet. */
async function lostFramesWhile(page: Page, scroll: () => Promise<unknown>): Promise<number> {
  const frames = await framesOfScrolling(page, scroll)
  if (frames.length === 0) throw new Error('The list has not scrolled')
  return frames.filter((frame) => frame.affects_smoothness || frame.has_missing_content).length
}

/** Nobody looks at the reader's page meanwhile: looking is work too. */
async function costOfMessages(writer: Page, reader: Page): Promise<number> {
  const say = async (text: string) => {
    await writer.getByRole('textbox', { name: 'Message' }).fill(text)
    await writer.getByRole('button', { name: 'Send', exact: true }).click()
    await writer.waitForTimeout(150)
  }
  await say('Are you there')
  await rows(reader).filter({ hasText: 'Are you there' }).waitFor()
  // To tidy up after the swipes costs as much as all the messages.
  await reader.requestGC()
  const count = 20
  const cost = await cpuTimeOf(reader, async () => {
    for (let message = 1; message <= count; message++) await say(`Number ${message}`)
  })
  await rows(reader)
    .filter({ hasText: `Number ${count}` })
    .waitFor()
  return cost / count
}
