import { test as base, expect } from '@playwright/test'
import { DemoBackend } from './DemoBackend'

interface TestFixtures {
  /** The back end, which nobody has used before. */
  demoBackend: DemoBackend
  /** Pages of friends would go on drawing until the last test. */
  closeContexts: undefined
}

interface WorkerFixtures {
  workerBackend: DemoBackend
}

/** Playwright's test, with the app open at "/" of a stand-in that no other test knows. */
export const test = base.extend<TestFixtures, WorkerFixtures>({
  // It fetches the whole app, and answers requests that a test wants to see. A few tests are about it.
  serviceWorkers: 'block',
  workerBackend: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures that are needed here
    async ({}, use) => {
      const standIn = new DemoBackend()
      await use(standIn)
      await standIn.dispose()
    },
    { scope: 'worker' },
  ],
  demoBackend: async ({ workerBackend }, use, info) => {
    const before = workerBackend.log.length
    await workerBackend.startFresh()
    await use(workerBackend)
    if (info.status !== info.expectedStatus) {
      await info.attach('stand-in', { body: workerBackend.log.slice(before), contentType: 'text/plain' })
    }
  },
  closeContexts: [
    async ({ browser }, use) => {
      await use(undefined)
      await Promise.all(browser.contexts().map((context) => context.close()))
    },
    { auto: true },
  ],
  baseURL: ({ demoBackend }, use) => use(demoBackend.url),
  context: async ({ context }, use) => {
    await context.addInitScript(prepareAppForTests)
    await use(context)
  },
})

/** For the app of a test. */
export function prepareAppForTests(): void {
  // Tests tap faster than people do: the app would take two taps for a double one, and hold the second.
  const asKey = (event: Event) => Object.defineProperty(event, 'detail', { value: 0, configurable: true })
  for (const type of ['mousedown', 'click']) addEventListener(type, asKey, true)
  // The offer of teen mode, some seconds after a first sign-in, would lie over everything. Some browsers keep nothing.
  if (origin !== 'null') localStorage.setItem('zorvi.isShowTeenModeGuide', 'true')
}

export { expect }
