/*
 * Finds out where an address leads by replacing both exits, `window.open` and
 * `navigator.popToFirst`, with functions that add a name to a list. The last entry is the result.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { navigator } from '../../../core/navigator/Navigator'
import { openElsewhere } from './openElsewhere'

// Removes the stubbed `location` and `window`, but not the spy on `navigator`.
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['https://zorvi.test/subscription/faq', 'within the app'],
  ['https://zorvi.test/?redirectType=pcGuide', 'within the app'],
  ['https://zorvi.test/', 'home'],
  ['https://zorvi.test/anything', 'browser'],
  ['https://zorvi.test/files/1.html', 'browser'],
  ['https://elsewhere.test/subscription/faq', 'browser'],
])('%s opens: %s', (address, expected) => {
  // The first entry remains the last one if neither exit is used.
  const places = ['within the app']
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  vi.stubGlobal('window', { open: () => places.push('browser') })
  vi.spyOn(navigator, 'popToFirst').mockImplementation(() => void places.push('home'))
  expect(openElsewhere(address)).toBe(places.length > 1)
  expect(places.at(-1)).toBe(expected)
})
