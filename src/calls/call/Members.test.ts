/*
 * Checks with fake timers that a name that couldn't be fetched is asked for again, and that
 * closing the list puts an end to it.
 */
import { expect, test, vi } from 'vitest'
import { fakeBackend, Refusing } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { getRtcUser } from '../../model/call/rtcCalls'
import { Members } from './Members'

test('a name that can’t be had is asked for again while the call goes on', async () => {
  vi.useFakeTimers()
  signInTestUser('1001')
  let answer: object = new Refusing(503)
  const asked = fakeBackend([getRtcUser, () => answer])
  const members = new Members()
  members.add(1002)
  members.fetchNames()
  await vi.advanceTimersByTimeAsync(4000)
  expect(members.list[0]?.username).toBe('')
  // Changes the reply before the retry at 5 s, so the check at 8 s already sees the name.
  answer = { status: 200, user: { username: 'Ben' } }
  await vi.advanceTimersByTimeAsync(4000)
  expect(members.list[0]?.username).toBe('Ben')

  answer = new Refusing(503)
  members.add(1003)
  members.fetchNames()
  await vi.advanceTimersByTimeAsync(1000)
  const before = asked.length
  // A retry is pending at this point. If it survived, the 60 s below would add requests.
  members.close()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked).toHaveLength(before)
  vi.useRealTimers()
})
