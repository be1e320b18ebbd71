/*
 * Tries `GroupInvitation` with a mocked request, share sheet and toast, so neither a network nor a
 * browser dialog is needed. The mocks are set up once for both tests, and their recorded calls are
 * cleared before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { ApiProvider } from '../../../core/ApiProvider'
import { snackBar } from '../../../core/feedback/SnackBar'
import { locator } from '../../../core/ServiceLocator'
import { browserShare } from '../../../platform/share/browserShare'
import { GroupInvitation } from './GroupInvitation'

const post = vi.fn()
const share = vi.spyOn(browserShare, 'withAnyApp').mockResolvedValue(true)
const toast = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
// Keeps the first test on the path of the share sheet; with false the link would go to the
// clipboard.
vi.spyOn(browserShare, 'canShare').mockReturnValue(true)
vi.stubGlobal('location', { origin: 'https://zorvi.test' })
locator.put(ApiProvider, () => ({ post }) as unknown as ApiProvider)
locator.put(AnalyticsManager, () => ({ event() {} }) as unknown as AnalyticsManager)

// Without this, the second test would still see the share made by the first and fail. The return
// values set above survive the clearing.
beforeEach(() => vi.clearAllMocks())

const info = (share_code: string | null) => ({ status: 200, body: { data: { share_code } } })

test('shares the link of the group, which it asks for again when it could not be had before', async () => {
  // The first request fails and leaves the code empty, so sharing asks again and gets 'a/b', whose
  // slash must appear as '%2F' in the link.
  post.mockResolvedValueOnce({ status: 500 }).mockResolvedValueOnce(info('a/b'))
  const invitation = new GroupInvitation('group')
  await invitation.load()
  await invitation.shareWithAnotherApp()
  expect(share).toHaveBeenCalledWith(expect.objectContaining({ url: 'https://zorvi.test/g/a%2Fb' }))
})

test('shares nothing when the group has no link', async () => {
  // The request succeeds here but brings no code, which has to end in the failure toast.
  post.mockResolvedValue(info(null))
  await new GroupInvitation('group').shareWithAnotherApp()
  expect(share).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledWith(expect.objectContaining({ kind: 'fail' }))
})
