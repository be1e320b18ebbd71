// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import {
  getInvitationConfig,
  getInvitedFriends,
  getOwnInvitationCode,
  getReferralStats,
  redeemInvitationCode,
} from '../../model/referral/referralEndpoints'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { OverlayClaimCreditsManager } from '../../user/plan/OverlayClaimCreditsManager'
import { InvitationCenterLogic } from '../InvitationCenterLogic'
import { invitationCodeBottomSheet } from './InvitationCodeBottomSheet'
import { InvitationCodeLogic } from './InvitationCodeLogic'
import { formattedDate } from './InvitationHistoryDialog'
import { InvitationHistoryLogic } from './InvitationHistoryLogic'

// The tests compare messages with their English texts, so the language must be loaded before they
// run.
await S.load('en')
/**
 * Replaces the overlay with a stub that only records its arguments.
 */
const showCreditsOverlay = vi.spyOn(OverlayClaimCreditsManager, 'show').mockReturnValue()

// The locator is shared by all tests here. Without new storage, a code cached by one test would
// show up in the next, which would break the test that expects none.
beforeEach(() => {
  locator.delete(StorageService)
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  locator.delete(InvitationCenterLogic)
  showCreditsOverlay.mockClear()
})

/**
 * Registering the logic in the locator lets a test close the page by deleting it there.
 */
const openCenter = () => locator.put(InvitationCenterLogic, () => new InvitationCenterLogic())
const stat = (friends: number) => ({ total_invitee_count: friends, status: 'claimable' })

// Progress is measured between neighboring milestones, not from zero. With milestones at 3, 5 and
// 10, four friends are past the first and halfway from 3 to 5, hence 1, 0.5 and 0. Twelve friends
// exceed the last one, and its progress stays at 1.
test.each([
  [0, [0, 0, 0]],
  [4, [1, 0.5, 0]],
  [5, [1, 1, 0]],
  [12, [1, 1, 1]],
])('with %i friends, the progress of the milestones is %j', async (friends, progress) => {
  // The credits are deliberately untidy: 50.9 has to become 50, and the text " 100" the number
  // 100.
  fakeBackend(
    [getInvitationConfig, () => ({ cumulative_credits: { 10: 300, 3: 50.9, 5: ' 100' } })],
    [getReferralStats, () => stat(friends)],
  )
  const center = openCenter()
  await center.requestInvitationData()
  expect(center.milestones.map(({ count, credits }) => [count, credits])).toEqual([
    [3, 50],
    [5, 100],
    [10, 300],
  ])
  expect(center.milestones.map((milestone) => milestone.progress)).toEqual(progress)
})

// The first visit fills the cache, and deleting the logic ends that visit while the storage stays.
test('the referral page shows cached data first, and keeps it if loading fails', async () => {
  fakeBackend([getOwnInvitationCode, () => ({ code: 'ANA234' })], [getReferralStats, () => stat(2)])
  await openCenter().requestInvitationData()
  locator.delete(InvitationCenterLogic)

  // One response has a code of the wrong type and the other is a server error. Neither may replace
  // the cached values.
  fakeBackend([getOwnInvitationCode, () => ({ code: 5 })], [getReferralStats, () => new ErrorResponse(500)])
  const center = openCenter()
  const getShownData = () => [center.code?.code, center.stat?.total_invitee_count]
  // Checked before any request is made, so these values can only come from the cache.
  expect(getShownData()).toEqual(['ANA234', 2])
  await center.requestInvitationData()
  expect(getShownData()).toEqual(['ANA234', 2])
})

test('doesn’t store a response that arrives after the page was closed, as another user may sign in', async () => {
  fakeBackend([getOwnInvitationCode, () => ({ code: 'ANA234' })])
  // Not awaited yet, so that the page is closed while the request is still under way.
  const loading = openCenter().requestInvitationData()
  locator.delete(InvitationCenterLogic)
  await loading
  // A new logic starts from the cache, so an undefined code shows that the late response wasn't
  // written.
  expect(openCenter().code).toBeUndefined()
})

// The last column holds the credits announced by the overlay, or undefined if the redemption
// fails. A success without `l1_credits` counts as zero credits, and a `success` that isn't a
// boolean is treated like a failed request.
test.each([
  [{ success: true, l1_credits: 50 }, '', '50'],
  [{ success: true }, '', '0'],
  [{ success: false }, 'Verification failed', undefined],
  [{ success: 'yes' }, 'Please enter a valid invitation code', undefined],
  [new ErrorResponse(404), 'Please enter a valid invitation code', undefined],
  [new ErrorResponse(), 'Please enter a valid invitation code', undefined],
])('redeeming a code with response %j shows the error "%s"', async (response, error, credits) => {
  const requests = fakeBackend([redeemInvitationCode, () => response], [getReferralStats, () => stat(0)])
  const center = openCenter()
  await center.requestInvitationData()
  const onRedeemed = vi.fn()
  const sheet = new InvitationCodeLogic(onRedeemed)
  // Nothing has been typed yet, so this must not send a request. The check of `requests` below
  // would reveal one.
  await sheet.onConfirm()
  sheet.onCodeChanged('a/b c')
  const redemption = sheet.onConfirm()
  // Checked before awaiting: the sheet has to block a second confirmation as soon as the first one
  // starts.
  expect([sheet.canConfirm, sheet.isBusy]).toEqual([false, true])
  await redemption

  // Skips the three requests made by `requestInvitationData`. The slash and the space in the code
  // must arrive unchanged.
  expect(requests.slice(3)).toEqual([[redeemInvitationCode.path, { code: 'a/b c' }]])
  expect([sheet.error, sheet.isBusy]).toEqual([error, false])
  // `credits` is text, so "0" is truthy and still takes the success branch.
  expect(showCreditsOverlay.mock.calls).toEqual(credits ? [[credits, 'invitation']] : [])
  expect(onRedeemed.mock.calls).toEqual(credits ? [['a/b c']] : [])
  // A successful redemption also updates the center that is already open, without another request
  // for the stats.
  expect(center.stat?.status).toBe(credits ? 'claimed' : 'claimable')
  sheet.onCodeChanged('a')
  expect(sheet.error).toBe('')
})

test('redeeming a code closes its sheet, but no other page if the sheet is already closed', async () => {
  fakeBackend([redeemInvitationCode, () => ({ success: true })])
  // Two pages lie below the sheet, so that one pop too many would reveal `/Home` instead of
  // `/InvitationCenterPage`.
  for (const name of ['/Home', '/InvitationCenterPage']) {
    void navigator.push({ name, kind: 'page', render: () => null })
  }
  for (const isClosedEarly of [false, true]) {
    void invitationCodeBottomSheet.open()
    const sheet = new InvitationCodeLogic(invitationCodeBottomSheet.close)
    sheet.onCodeChanged('ANA234')
    const redemption = sheet.onConfirm()
    // Closes the sheet while the redemption is running. Its later call of `close` must then leave
    // the page below alone.
    if (isClosedEarly) navigator.pop()
    await redemption
    expect(navigator.top?.name).toBe('/InvitationCenterPage')
  }
})

test('loads the history page by page, and starts over when it is refreshed', async () => {
  // With ten friends per page, 23 friends make pages of 10, 10 and 3.
  const friends = Array.from({ length: 23 }, (_, index) => ({ id: String(index) }))
  let isDown = true
  fakeBackend([
    getInvitedFriends,
    ({ page, size }) => {
      if (isDown) return new ErrorResponse(500)
      // Page numbers start at 1, so page 3 begins at index 20 and holds the last three friends.
      const first = (Number(page) - 1) * Number(size)
      return { total: friends.length, items: friends.slice(first, first + Number(size)) }
    },
  ])
  const history = new InvitationHistoryLogic()
  const getState = () => [history.list.length, history.footer]
  await history.refreshInvitationList()
  expect(getState()).toEqual([0, 'failed'])
  isDown = false
  // The list is still empty, so this asks for page 1 again instead of page 2.
  await history.loadMoreInvitationList()
  expect(getState()).toEqual([10, 'idle'])
  await history.loadMoreInvitationList()
  // The third page fails here. The 20 rows stay, and the page number doesn't advance, so the next
  // attempt asks for page 3 again and skips nobody.
  isDown = true
  await history.loadMoreInvitationList()
  expect(getState()).toEqual([20, 'failed'])
  isDown = false
  await history.loadMoreInvitationList()
  expect(getState()).toEqual([23, 'noMore'])

  // The refresh starts before this request is answered and gets a higher request id, so the
  // earlier response is dropped whichever arrives first.
  const lateResponse = history.loadMoreInvitationList()
  await history.refreshInvitationList()
  await lateResponse
  expect(getState()).toEqual([10, 'idle'])
})

// 23:30 at -02:00 is 01:30 UTC on the next day, hence Mar 6. A time without a zone keeps its
// written date, and text that is no date comes back unchanged.
test.each([
  ['2025-03-05T23:30:00Z', 'Mar 5, 2025'],
  ['2025-03-05T23:30:00-02:00', 'Mar 6, 2025'],
  ['2025-03-05T23:30:00', 'Mar 5, 2025'],
  ['2025-03-05', 'Mar 5, 2025'],
  ['yesterday', 'yesterday'],
  ['', ''],
])('formats the time "%s" as "%s"', (time, date) => expect(formattedDate(time)).toBe(date))
