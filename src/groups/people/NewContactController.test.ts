import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { searchUsers } from '../../model/person/peopleCalls'
import { NewContactController } from './NewContactController'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

await S.load('en')

test('people who were found stay until the next answer', async () => {
  const answers = {
    be: [{ user_id: 'ben' }],
    ben: [{ user_id: 'ben' }],
    bent: [],
    bento: new ErrorResponse(),
  }
  fakeBackend([searchUsers, ({ user_info }) => answers[user_info as keyof typeof answers]])
  const controller = new NewContactController()
  const shown = () => {
    const { searchResult: result, errorMessage } = controller
    return errorMessage ? 'failure' : result.isLoading ? 'loading' : result.data.length
  }
  const log: unknown[] = []
  for (const text of ['b', 'be', 'ben', 'bent', 'bento', 'b']) {
    controller.search(text)
    log.push(shown())
    await vi.advanceTimersByTimeAsync(200)
    log.push(shown())
  }
  expect(log).toEqual([0, 0, 'loading', 1, 1, 1, 1, 0, 'loading', 'failure', 0, 0])
})
