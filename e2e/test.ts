import { test as base, expect } from '@playwright/test'
import { StandIn } from './StandIn'

interface PerTest {
  /** The back end of this test file, with the data that its tests before this one have left. */
  standIn: StandIn
}

interface PerWorker {
  standIns: { of(file: string): Promise<StandIn> }
}

/** Playwright's test, with the app open at "/" of a stand-in that no other test file shares. */
export const test = base.extend<PerTest, PerWorker>({
  standIns: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures that are needed here
    async ({}, use) => {
      let current: { file: string; standIn: StandIn } | undefined
      await use({
        async of(file) {
          if (current?.file !== file) {
            await current?.standIn.end()
            current = { file, standIn: new StandIn() }
          }
          await current.standIn.start()
          return current.standIn
        },
      })
      await current?.standIn.end()
    },
    { scope: 'worker' },
  ],
  standIn: async ({ standIns }, use, info) => {
    const standIn = await standIns.of(info.file)
    const before = standIn.log.length
    await use(standIn)
    if (info.status !== info.expectedStatus) {
      await info.attach('stand-in', { body: standIn.log.slice(before), contentType: 'text/plain' })
    }
  },
  baseURL: ({ standIn }, use) => use(standIn.address),
  context: async ({ context }, use) => {
    await context.addInitScript(forTests)
    await use(context)
  },
})

/** For the app of a test. */
export function forTests(): void {
  // The offer of teen mode, some seconds after a first sign-in, would lie over everything.
  if (origin !== 'null') localStorage.setItem('zorvi.isShowTeenModeGuide', 'true')
  // Tests tap faster than people do: the app would take two taps for a double one, and hold the second.
  const asKey = (event: Event) => Object.defineProperty(event, 'detail', { value: 0, configurable: true })
  for (const type of ['mousedown', 'click']) addEventListener(type, asKey, true)
}

export { expect }
