/*
 * Measures how much code the first pages load and how soon the sign-in form accepts typing, both
 * on a first visit and offline. First visits get a new phone each time, while the offline visits
 * share one phone whose cache is filled before its network is cut. Timing happens in a script
 * inside the page, which reports through the console.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import { trackCodeSize } from '../e2e/trackCodeSize'
import { waitForOfflineCache } from '../e2e/waitForOfflineCache'
import type { Benchmark, Measurement } from './Benchmark'
import { throttleCpuToPhone } from './hostCpu'
import { measureMedian } from './median'

/** How long users wait until they can use the app. */
export const benchmark: Benchmark = async ({ newContext }) => {
  // A new context has an empty profile, so no run profits from what an earlier one cached.
  const timeOfFirstVisit = () => newContext().then((phone) => timeToForm(phone).finally(() => phone.close()))
  const phone = await newContext()
  await fillOfflineCache(phone)
  // Must come after the cache is filled, which needs the network.
  await phone.setOffline(true)

  const measurements: Measurement[] = [
    {
      name: 'Scripts and styles for the sign-in page',
      value: await codeSizeUntil(openSignIn),
      unit: 'kB',
      limit: 130,
    },
    { name: 'Scripts and styles for the home page', value: await codeSizeUntil(signIn), unit: 'kB' },
    {
      name: 'Until the user can type in the sign-in form',
      value: await measureMedian(5, timeOfFirstVisit),
      unit: 'ms',
    },
    {
      name: 'Until the user can type, on a later visit offline',
      value: await measureMedian(5, () => timeToForm(phone)),
      unit: 'ms',
    },
  ]
  await phone.close()
  return measurements

  async function codeSizeUntil(openPage: (page: Page) => Promise<unknown>): Promise<number> {
    const phone = await newContext({ serviceWorkers: 'block' })
    const page = await phone.newPage()
    // Tracking starts before the page opens, so that the first requests count.
    const getCodeSize = trackCodeSize(page)
    await openPage(page)
    const size = await getCodeSize()
    await phone.close()
    return size / 1000
  }
}

async function openSignIn(page: Page): Promise<void> {
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).waitFor()
}

/** Clicks and measures in the page itself, because Playwright adds delays. */
async function timeToForm(phone: BrowserContext): Promise<number> {
  const page = await phone.newPage()
  await throttleCpuToPhone(page)
  // Checks every 5 ms, so a result can be that much too late. It clicks the button until the field
  // exists, and then counts the field as usable only once it really takes the focus.
  // `performance.now()` starts at the navigation, so it is the whole wait.
  await page.addInitScript(() => {
    const timer = setInterval(() => {
      const field = document.querySelector<HTMLElement>('input[inputmode=email]')
      const buttons = [...document.querySelectorAll('button')]
      if (!field) buttons.find(({ textContent }) => textContent === 'Continue with other ways')?.click()
      field?.focus()
      if (!field || document.activeElement !== field) return
      clearInterval(timer)
      console.info(`typing after ${performance.now()}`)
    }, 5)
  })
  // Listens before navigating, so the message can't be missed. From "typing after 812.5", the last
  // word becomes 812.5.
  const logged = page.waitForEvent('console', (message) => message.text().startsWith('typing after'))
  await page.goto('/')
  const time = Number((await logged).text().split(' ').at(-1))
  await page.close()
  return time
}

async function fillOfflineCache(phone: BrowserContext): Promise<void> {
  const page = await phone.newPage()
  await page.goto('/')
  await waitForOfflineCache(page)
  await page.close()
}
