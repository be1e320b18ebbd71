import { test as base, expect } from '@playwright/test'
import { DemoBackend } from './DemoBackend'

interface TestFixtures {
  /** A demo back end with fresh data. */
  demoBackend: DemoBackend
  /** Closes all browser contexts after each test. Pages of other users would otherwise keep rendering. */
  closeContexts: undefined
}

interface WorkerFixtures {
  workerBackend: DemoBackend
}

/** Playwright's `test` with a fresh demo back end. The app is at "/". */
export const test = base.extend<TestFixtures, WorkerFixtures>({
  // A service worker would fetch the whole app and answer requests that a test intercepts. Tests that need it allow it.
  serviceWorkers: 'block',
  workerBackend: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures that are needed here
    async ({}, use) => {
      const backend = new DemoBackend()
      await use(backend)
      await backend.dispose()
    },
    { scope: 'worker' },
  ],
  demoBackend: async ({ workerBackend }, use, info) => {
    const logStart = workerBackend.log.length
    await workerBackend.startFresh()
    await use(workerBackend)
    if (info.status !== info.expectedStatus) {
      await info.attach('demo back end', {
        body: workerBackend.log.slice(logStart),
        contentType: 'text/plain',
      })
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

/** Runs in the page, before the app starts if possible. */
export function prepareAppForTests(): void {
  // Tests tap so fast that the app would block some taps as accidental double taps. With `detail` 0, they look like key
  // presses, which are never blocked.
  const markAsKeyPress = (event: Event) =>
    Object.defineProperty(event, 'detail', { value: 0, configurable: true })
  for (const type of ['mousedown', 'click']) addEventListener(type, markAsKeyPress, true)
  // Prevents the teen mode dialog, which would cover the page soon after the first sign-in. Sandboxed frames have no
  // localStorage.
  if (origin !== 'null') localStorage.setItem('zorvi.isShowTeenModeGuide', 'true')
}

export { expect }
