// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { fakeBackend } from '../core/testing/fakeBackend'
import { getChannelStatus } from '../model/call/rtcEndpoints'
import { GroupCallStatus } from './GroupCallStatus'
import type { RtcLogic } from './RtcLogic'

test.each([
  ['two members with missing fields', [{ user_id: '1', rtc_user_id: null }, { username: 'Ben' }], true],
  ['only one member', [{ user_id: '1', username: 'Ana', avatar_url: '', rtc_user_id: '1001' }], false],
  ['no members', undefined, false],
])('a call with %s can be joined: $2', async (_, members, canJoin) => {
  // Without members the spread adds nothing, so the answer lacks that key and counts as 0.
  const requests = fakeBackend([getChannelStatus, () => ({ ...(members && { members }) })])
  // No call here, so joinedCall is undefined and canJoin depends on the count alone: 2 passes, 1
  // doesn't.
  const callStatus = new GroupCallStatus('im1', {} as RtcLogic)
  callStatus.startPolling('g1')
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  // The request is recorded before its answer reaches memberCount.
  await new Promise((resolve) => setTimeout(resolve))
  expect(callStatus.canJoin).toBe(canJoin)
  callStatus.stopPolling()
})
