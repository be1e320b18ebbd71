/*
 * Checks with fake timers that a failed request for a name is repeated later, and that disposing
 * of the members ends the repetition.
 */
import { expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { getUserByRtcId } from '../../model/call/rtcEndpoints'
import { CallMembers } from './CallMembers'

test('retries failed requests for a member’s name until the call is over', async () => {
  vi.useFakeTimers()
  signInTestUser('1001')
  let response: object = new ErrorResponse(503)
  const requests = fakeBackend([getUserByRtcId, () => response])
  const members = new CallMembers()
  members.add(1002)
  members.fetchMissingNames()
  await vi.advanceTimersByTimeAsync(4000)
  expect(members.sortedMembers[0]?.username).toBe('')
  // The first request fails at once, so its retry is due after 5 s. The name is therefore still
  // empty at 4 s, and the retry has found Ben by 8 s.
  response = { status: 200, user: { username: 'Ben' } }
  await vi.advanceTimersByTimeAsync(4000)
  expect(members.sortedMembers[0]?.username).toBe('Ben')

  response = new ErrorResponse(503)
  members.add(1003)
  members.fetchMissingNames()
  await vi.advanceTimersByTimeAsync(1000)
  const countBefore = requests.length
  // The failed request for 1003 has a retry waiting, which this has to clear.
  members.dispose()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(requests).toHaveLength(countBefore)
  vi.useRealTimers()
})
