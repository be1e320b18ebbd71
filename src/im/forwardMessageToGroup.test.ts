/*
 * Runs `forwardMessageToGroup` against a fake back end that accepts, refuses with a message or
 * fails, and checks the result, the request and the error text for each.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { snackBar } from '../core/feedback/SnackBar'
import { ErrorResponse } from '../core/testing/fakeBackend'
import { S } from '../l10n/S'
import { forwardMessages } from '../model/message/messageEndpoints'
import { forwardMessageToGroup } from './forwardMessageToGroup'
import { forwardTargets } from './forwardTargets'
import { openTestAgora } from './testing/openTestAgora'

beforeAll(() => S.load('en'))

test.each([
  [{ success: true, message: '' }, true, undefined],
  [{ success: false, message: 'Not a member' }, false, 'Not a member'],
  [new ErrorResponse(), false, 'Share failed'],
])('response %j → forwarded: %s, error message: %s', async (response, isForwarded, errorMessage) => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue()
  const { agora, requests } = await openTestAgora([], [[forwardMessages, () => response]])
  expect(await forwardMessageToGroup(['m'], ['1', '2'], 'Look')).toBe(isForwarded)
  const body = { group_ids: ['1', '2'], forward_type: 1, message_ids: ['m'], user_input: 'Look' }
  expect(requests.at(-1)).toEqual([forwardMessages.path, body])
  // Both groups are counted even when the forwarding fails, because `addForwardGroup` runs before
  // the request is sent.
  expect(forwardTargets.forwardList(agora.agoraUserId)).toHaveLength(2)
  // On success no message is shown, so `lastCall` is undefined and so is the text.
  expect(show.mock.lastCall?.[0].text).toBe(errorMessage)
})
