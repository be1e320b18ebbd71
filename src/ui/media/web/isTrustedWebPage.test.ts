/*
 * Runs addresses through `isTrustedWebPage` to cover each of its conditions: the origin, the
 * `/files/` folder, back-end paths and the `redirectType` parameter.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { isTrustedWebPage } from './isTrustedWebPage'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['https://zorvi.test/subscription/faq', true],
  ['https://zorvi.test/?redirectType=pcGuide', true],
  ['https://zorvi.test/terms', true],
  ['https://zorvi.test/', false],
  ['https://zorvi.test/anything/of/the/app', false],
  ['https://zorvi.test/files/1.html', false],
  ['https://elsewhere.test/subscription/faq', false],
])('%s is a first-party page: %s', (url, expected) => {
  // `location.origin` is read on every call, so stubbing it after the import is early enough.
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  expect(isTrustedWebPage(url)).toBe(expected)
})
