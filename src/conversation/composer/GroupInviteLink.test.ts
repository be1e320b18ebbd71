/*
 * Tests GroupInviteLink against a fake backend, with the share sheet and the snack bar replaced by
 * spies. Each test queues the backend's answer, calls the link as the composer would, and then
 * checks which of the two spies was reached.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { snackBar } from '../../core/feedback/SnackBar'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getGroupInfo } from '../../model/group/groupEndpoints'
import { browserShare } from '../../platform/share/browserShare'
import { GroupInviteLink } from './GroupInviteLink'

const share = vi.spyOn(browserShare, 'openShareSheet').mockResolvedValue(true)
const toast = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
vi.spyOn(browserShare, 'canShare').mockReturnValue(true)
vi.stubGlobal('location', { origin: 'https://zorvi.test' })
locator.put(AnalyticsManager, () => ({ event() {} }) as unknown as AnalyticsManager)

// Clears the recorded calls but keeps the mocked return values, so the spies above work in each
// test.
beforeEach(() => vi.clearAllMocks())

test('shares the invite link, and requests it again if that failed before', async () => {
  // Used up one per request: load() gets the error and leaves the code empty, so share() asks
  // again and gets "a/b".
  const responses = [new ErrorResponse(500), { data: { share_code: 'a/b' } }]
  fakeBackend([getGroupInfo, () => responses.shift()!])
  const inviteLink = new GroupInviteLink('group')
  await inviteLink.load()
  await inviteLink.share()
  // The slash in the code has to be escaped as %2F, or it would split the path.
  expect(share).toHaveBeenCalledWith(expect.objectContaining({ url: 'https://zorvi.test/g/a%2Fb' }))
})

test('shares nothing when the group has no link', async () => {
  // A null code is treated like a failed request: it becomes an empty string, and share() ends in
  // the error toast.
  fakeBackend([getGroupInfo, () => ({ data: { share_code: null } })])
  await new GroupInviteLink('group').share()
  expect(share).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledWith(expect.objectContaining({ kind: 'fail' }))
})
