import { expect, test, vi } from 'vitest'
import { hasTappedMessage, takeTappedMessage } from './tappedMessage'

test('a phone whose cache is damaged has no tapped message left, and goes on', async () => {
  const match = () => Promise.reject(new Error('Unexpected internal error.'))
  vi.stubGlobal('caches', { open: async () => ({ match }) })
  expect(await hasTappedMessage()).toBe(false)
  expect(await takeTappedMessage()).toBe(undefined)
})
