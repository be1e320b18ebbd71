import { expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { getRtcUser } from '../../model/call/rtcCalls'
import { CallMembers } from './CallMembers'

test('a name that can’t be had is asked for again while the call goes on', async () => {
  vi.useFakeTimers()
  signInTestUser('1001')
  let answer: object = new ErrorResponse(503)
  const asked = fakeBackend([getRtcUser, () => answer])
  const members = new CallMembers()
  members.add(1002)
  members.fetchNames()
  await vi.advanceTimersByTimeAsync(4000)
  expect(members.sortedMembers[0]?.username).toBe('')
  answer = { status: 200, user: { username: 'Ben' } }
  await vi.advanceTimersByTimeAsync(4000)
  expect(members.sortedMembers[0]?.username).toBe('Ben')

  answer = new ErrorResponse(503)
  members.add(1003)
  members.fetchNames()
  await vi.advanceTimersByTimeAsync(1000)
  const before = asked.length
  members.dispose()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked).toHaveLength(before)
  vi.useRealTimers()
})
