/*
 * Both functions settle as if nothing were saved when `match` rejects. The stub needs no `delete`,
 * because consuming stops before it.
 */
import { expect, test, vi } from 'vitest'
import { consumeTappedPushMessage, hasTappedPushMessage } from './tappedPushMessage'

test('finds no tapped message if the cache is damaged', async () => {
  const match = () => Promise.reject(new Error('Unexpected internal error.'))
  vi.stubGlobal('caches', { open: async () => ({ match }) })
  expect(await hasTappedPushMessage()).toBe(false)
  expect(await consumeTappedPushMessage()).toBe(undefined)
})
