// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { appLinks } from '../../../platform/appLinks/appLinks'
import { openAppLinkOrExternalUrl } from './openAppLinkOrExternalUrl'

test.each([
  ['http://localhost:3000/g/code', 'app'],
  ['https://backend.test/g/code', 'app'],
  ['https://backend.test/files/code', 'browser'],
  ['https://elsewhere.test/g/code', 'browser'],
])('%s opens in the %s', (url, expected) => {
  vi.stubEnv('VITE_BACKEND', 'https://backend.test')
  // Reset, so that calls counted in an earlier case don't carry over.
  const openInApp = vi.spyOn(appLinks, 'dispatchLink').mockReset()
  const openInBrowser = vi.spyOn(window, 'open').mockReset()
  openAppLinkOrExternalUrl(url)
  expect(openInApp).toHaveBeenCalledTimes(expected === 'app' ? 1 : 0)
  expect(openInBrowser).toHaveBeenCalledTimes(expected === 'browser' ? 1 : 0)
})
