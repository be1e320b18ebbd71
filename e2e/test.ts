import { test as base, expect } from '@playwright/test'
import { StandIn } from './StandIn'

interface PerTest {
  /** The back end, which nobody has used before. */
  standIn: StandIn
  /** Pages of friends would go on drawing until the last test. */
  phonesAreOff: undefined
}

interface PerWorker {
  ownStandIn: StandIn
}

/** Playwright's test, with the app open at "/" of a stand-in that no other test knows. */
export const test = base.extend<PerTest, PerWorker>({
  // It fetches the whole app, and answers requests that a test wants to see. A few tests are about it.
  serviceWorkers: 'block',
  ownStandIn: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures that are needed here
    async ({}, use) => {
      const standIn = new StandIn()
      await use(standIn)
      await standIn.end()
    },
    { scope: 'worker' },
  ],
  standIn: async ({ ownStandIn }, use, info) => {
    const before = ownStandIn.log.length
    await ownStandIn.begin()
    await use(ownStandIn)
    if (info.status !== info.expectedStatus) {
      await info.attach('stand-in', { body: ownStandIn.log.slice(before), contentType: 'text/plain' })
    }
  },
  phonesAreOff: [
    async ({ browser }, use) => {
      await use(undefined)
      await Promise.all(browser.contexts().map((context) => context.close()))
    },
    { auto: true },
  ],
  baseURL: ({ standIn }, use) => use(standIn.address),
  context: async ({ context }, use) => {
    await context.addInitScript(forTests)
    await use(context)
  },
})

/** For the app of a test. */
export function forTests(): void {
  // Tests tap faster than people do: the app would take two taps for a double one, and hold the second.
  const asKey = (event: Event) => Object.defineProperty(event, 'detail', { value: 0, configurable: true })
  for (const type of ['mousedown', 'click']) addEventListener(type, asKey, true)
  // The offer of teen mode, some seconds after a first sign-in, would lie over everything. Some browsers keep nothing.
  if (origin !== 'null') localStorage.setItem('zorvi.isShowTeenModeGuide', 'true')
}

export { expect }
