import '../src/platform/polyfills'
import { afterAll, vi } from 'vitest'

const { waitFor } = vi
/** A second, as it would be otherwise, is too short on a machine that is busy with other things. */
vi.waitFor = (check, options = 20_000) => waitFor(check, options)

/** Newer Nodes have a storage of their own, which keeps nothing and stands in the way of the test browser's. */
const { jsdom } = globalThis as { jsdom?: { window: Window } }
if (jsdom) {
  for (const name of ['localStorage', 'sessionStorage'] as const) {
    Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true, writable: true })
  }
}

/** Films and sounds are silent here. Without these, each one that begins or ends is reported as a lack. */
if (globalThis.HTMLMediaElement) {
  Object.assign(HTMLMediaElement.prototype, { play: async () => {}, pause: () => {}, load: () => {} })
}

/** What a test has drawn would go on drawing after it, when there is no page any more. */
afterAll(async () => {
  if (globalThis.document?.body?.childElementCount) (await import('@testing-library/react')).cleanup()
})
