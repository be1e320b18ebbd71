import '../src/platform/polyfills'
import { afterAll, vi } from 'vitest'

const { waitFor } = vi
/** Vitest's default timeout of 1 s is too short on a busy machine. */
vi.waitFor = (check, options = 20_000) => waitFor(check, options)

/** Newer versions of Node have a `localStorage` of their own, which stores nothing and hides jsdom's. */
const { jsdom } = globalThis as { jsdom?: { window: Window } }
if (jsdom) {
  for (const name of ['localStorage', 'sessionStorage'] as const) {
    Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true, writable: true })
  }
}

/** jsdom can't play media, and logs an error for each of these calls. */
if (globalThis.HTMLMediaElement) {
  Object.assign(HTMLMediaElement.prototype, { play: async () => {}, pause: () => {}, load: () => {} })
}

/** Unmounts components that are still mounted. Otherwise they might rerender after jsdom has been torn down. */
afterAll(async () => {
  if (globalThis.document?.body?.childElementCount) (await import('@testing-library/react')).cleanup()
})
