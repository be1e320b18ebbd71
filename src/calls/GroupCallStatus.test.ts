// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { fakeBackend } from '../core/testing/fakeBackend'
import { getChannelStatus } from '../model/call/rtcCalls'
import { GroupCallStatus } from './GroupCallStatus'
import type { RtcLogic } from './RtcLogic'

test.each([
  ['two of whom little is known', [{ user_id: '1', rtc_user_id: null }, { username: 'Ben' }], true],
  ['one who is left alone', [{ user_id: '1', username: 'Ana', avatar_url: '', rtc_user_id: '1001' }], false],
  ['nobody', undefined, false],
])('whether a call can be joined, with %s', async (_, members, canJoin) => {
  const asked = fakeBackend([getChannelStatus, () => ({ ...(members && { members }) })])
  const voice = new GroupCallStatus('im1', {} as RtcLogic)
  voice.startPolling('g1')
  await vi.waitFor(() => expect(asked).toHaveLength(1))
  await new Promise((resolve) => setTimeout(resolve))
  expect(voice.canJoin).toBe(canJoin)
  voice.stopPolling()
})
