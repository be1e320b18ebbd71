import type { BrowserContext, Page } from '@playwright/test'
import { measureCodeSize } from '../e2e/measureCodeSize'
import { signIn } from '../e2e/signIn'
import { waitForOfflineCache } from '../e2e/waitForOfflineCache'
import type { Benchmark, Measurement } from './Benchmark'
import { throttleToPhone } from './machine'
import { median } from './median'

/** What a person waits for before the app is of use. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const firstTime = () => newContext().then((phone) => timeToForm(phone).finally(() => phone.close()))
  const phone = await newContext()
  await fillOfflineCache(phone)
  await phone.setOffline(true)

  const figures: Measurement[] = [
    {
      name: 'Script and style until the sign-in page',
      value: await codeUntil(openSignIn),
      unit: 'kB',
      limit: 130,
    },
    { name: 'Script and style until home', value: await codeUntil(signIn), unit: 'kB' },
    { name: 'Until the sign-in form takes text', value: await median(5, firstTime), unit: 'ms' },
    {
      name: 'The same, opened again and offline',
      value: await median(5, () => timeToForm(phone)),
      unit: 'ms',
    },
  ]
  await phone.close()
  return figures

  async function codeUntil(reached: (page: Page) => Promise<unknown>): Promise<number> {
    const phone = await newContext({ serviceWorkers: 'block' })
    const page = await phone.newPage()
    const codeSize = measureCodeSize(page)
    await reached(page)
    const size = await codeSize()
    await phone.close()
    return size / 1000
  }
}

async function openSignIn(page: Page): Promise<void> {
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).waitFor()
}

/** At a phone’s pace. Taps and tells from within: a test's own means take their time. */
async function timeToForm(phone: BrowserContext): Promise<number> {
  const page = await phone.newPage()
  await throttleToPhone(page)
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
  const told = page.waitForEvent('console', (message) => message.text().startsWith('typing after'))
  await page.goto('/')
  const time = Number((await told).text().split(' ').at(-1))
  await page.close()
  return time
}

/** Long enough for the whole app to be kept. */
async function fillOfflineCache(phone: BrowserContext): Promise<void> {
  const page = await phone.newPage()
  await page.goto('/')
  await waitForOfflineCache(page)
  await page.close()
}
