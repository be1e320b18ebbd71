/*
 * Types a series of texts into the controller under fake timers and compares the visible state
 * after each step with one expected list.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { searchUsers } from '../../model/person/peopleEndpoints'
import { NewContactController } from './NewContactController'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

await S.load('en')

test('keeps the search results until the next response arrives', async () => {
  const responses = {
    be: [{ user_id: 'ben' }],
    ben: [{ user_id: 'ben' }],
    bent: [],
    bento: new ErrorResponse(),
  }
  fakeBackend([searchUsers, ({ user_info }) => responses[user_info as keyof typeof responses]])
  const controller = new NewContactController()
  const getState = () => {
    const { searchResult: result, errorMessage } = controller
    return errorMessage ? 'failure' : result.isLoading ? 'loading' : result.data.length
  }
  const log: unknown[] = []
  for (const text of ['b', 'be', 'ben', 'bent', 'bento', 'b']) {
    controller.search(text)
    log.push(getState())
    // Searches are debounced by 200 ms.
    await vi.advanceTimersByTimeAsync(200)
    log.push(getState())
  }
  // Two entries per text, before and after the debounce. "be" goes from loading to 1 result, "ben"
  // keeps that 1 throughout, "bent" drops from 1 to 0, and so "bento" has nothing to keep and
  // shows loading again.
  expect(log).toEqual([0, 0, 'loading', 1, 1, 1, 1, 0, 'loading', 'failure', 0, 0])
})
