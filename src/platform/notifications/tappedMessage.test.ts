/*
 * Checks that a cache which opens but can't be read counts as empty, rather than making the
 * callers reject.
 */
import { expect, test, vi } from 'vitest'
import { hasTappedMessage, takeTappedMessage } from './tappedMessage'

test('finds no tapped message if the cache is damaged', async () => {
  const match = () => Promise.reject(new Error('Unexpected internal error.'))
  vi.stubGlobal('caches', { open: async () => ({ match }) })
  expect(await hasTappedMessage()).toBe(false)
  expect(await takeTappedMessage()).toBe(undefined)
})
