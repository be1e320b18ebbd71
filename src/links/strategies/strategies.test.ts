// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../../core/ApiProvider'
import { eventBus } from '../../core/EventBus'
import { SingularDeepLinkEvent } from '../../core/events/SingularDeepLinkEvent'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { S } from '../../l10n/S'
import { redeemInvitationCode } from '../../model/referral/referralEndpoints'
import { appLinks } from '../../platform/appLinks/appLinks'
import { GlobalAppLinkUtils } from '../GlobalAppLinkUtils'
import { followReferralLink } from './AppLinkReferralStrategy'
import { followCampaignLink } from './AppLinkSingularStrategy'
import { openSharedProductGroup } from './AppLinkTemplateShareStrategy'

/**
 * Stubs the snack bar for all tests below, so that nothing is displayed and the texts can be read
 * from the recorded calls.
 */
const showSnackBar = vi.spyOn(snackBar, 'show').mockReturnValue()
beforeEach(async () => {
  await S.load('en')
  signInTestUser('ana')
  // The spy outlives each test. Without this, `mock.lastCall` could still return a text from the
  // previous one.
  showSnackBar.mockClear()
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
})
/**
 * Recorded requests keep the `:code` placeholder, and the code itself appears beside it as a
 * parameter.
 */
const redeemPath = '/api/invitation/code/:code/redeem'

// The second link has both a `userid` and a `group_id`, and the group wins. In the last one
// `filter` is the host, so `linkPath` returns just `/c`.
test.each([
  [
    'https://a.test/filter/c/?userid=u',
    'artifact/record_share',
    { conversation_id: 'c', sharer_user_id: 'u' },
  ],
  ['https://a.test/filter/c?userid=u&group_id=g', 'get_group_info', { group_id: 'g' }],
  ['https://a.test/filter/?userid=u', undefined, {}],
  ['zorvi://filter/c?userid=u', undefined, {}],
])('openSharedProductGroup(%s) requests $1 and nothing else', async (link, path, request) => {
  const requests = fakeBackend()
  await openSharedProductGroup(link)
  // `toMatchObject` compares the lengths of arrays, so an additional request fails the test,
  // whereas additional fields within a request don't.
  expect(requests).toMatchObject(path ? [[`/api/group_chat/${path}`, request]] : [])
  expect([navigator.top?.name, showSnackBar.mock.calls]).toEqual(['/Home', []])
})

// Codes arrive decoded: `A%20B` is redeemed as `A B`. An empty code and `%2e%2e`, which decodes to
// `..`, send no request, but still open the referral center without an error.
test.each([
  ['https://a.test/referral/A%20B?sender=1', { success: false }, 'A B', 'Verification failed'],
  ['zorvi://open/referral/AB', new ErrorResponse(404), 'AB', 'Please enter a valid invitation code'],
  ['https://a.test/referral/AB', new ErrorResponse(), 'AB', 'Network connection lost'],
  ['https://a.test/referral/', {}, undefined, undefined],
  ['https://a.test/referral/%2e%2e', {}, undefined, undefined],
])('%s opens the referral center with the error $3', async (link, response, code, errorMessage) => {
  const requests = fakeBackend([redeemInvitationCode, () => response])
  locator.find(ApiProvider).token = 'Bearer token'
  await followReferralLink(link)
  expect(requests).toEqual(code ? [[redeemPath, { code }]] : [])
  expect([navigator.top?.name, showSnackBar.mock.lastCall?.[0].text]).toEqual([
    '/InvitationCenterPage',
    errorMessage,
  ])
})

test("the referral center doesn't open if the user opens another page while the code is being redeemed", async () => {
  fakeBackend([redeemInvitationCode, () => ({ success: true })])
  locator.find(ApiProvider).token = 'Bearer token'
  // Not awaited, because the other page has to be pushed while the request is pending.
  const followed = followReferralLink('https://a.test/referral/AB')
  void navigator.push({ name: '/Chat', kind: 'page', render: () => null })
  await followed
  expect(navigator.top?.name).toBe('/Chat')
})

test('retries an unredeemed code whenever the home page opens, and only reports new results', async () => {
  // The handler reads this variable on each request, so assigning it changes the answer for the
  // next visit.
  let response: object = new ErrorResponse()
  const requests = fakeBackend([redeemInvitationCode, () => response])
  const results: unknown[] = []
  const openHome = async () => {
    showSnackBar.mockClear()
    navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
    locator.find(ApiProvider).token = 'Bearer token'
    GlobalAppLinkUtils.onInitHandleAppLinks()
    // `results` has one entry per finished visit. The third visit therefore starts with two and
    // waits for a third request; a visit that sends none runs into the timeout.
    await vi.waitFor(() => expect(requests).toHaveLength(results.length + 1))
    // The request is recorded before its response has been processed. A timer runs after the
    // pending promise callbacks, so the page and the snack bar are up to date by then.
    await new Promise((resolve) => setTimeout(resolve))
    results.push([navigator.top?.name, showSnackBar.mock.lastCall?.[0].text])
    GlobalAppLinkUtils.onSignedOut()
  }
  // Set just once. The requests of the later visits have to come from the code that was kept, even
  // across the sign-out that ends each visit.
  appLinks.pendingLink = 'https://a.test/referral/AB'
  const refusal = { success: false }
  // The array is built before the loop assigns anything, so all its `response` entries are the
  // initial network error.
  for (const next of [response, response, refusal, refusal, response, refusal, { success: true }]) {
    response = next
    await openHome()
  }
  // The fifth and sixth visits repeat a network error and a refusal that were already reported, so
  // alternating between the two doesn't count as new.
  expect(results).toEqual([
    ['/InvitationCenterPage', 'Network connection lost'],
    ['/Home', undefined],
    ['/InvitationCenterPage', 'Verification failed'],
    ['/Home', undefined],
    ['/Home', undefined],
    ['/Home', undefined],
    ['/InvitationCenterPage', undefined],
  ])
  expect(appLinks.unredeemedReferral).toBeUndefined()
})

test('a campaign link opens the home page, from wherever the user is, and then one of its tabs', async () => {
  // The event for the tab follows later than the home page, so the test controls the timers.
  vi.useFakeTimers()
  const listener = vi.fn()
  const unsubscribe = eventBus.on(SingularDeepLinkEvent, listener)
  void navigator.push({ name: '/Chat', kind: 'page', render: () => null })
  for (const link of ['zorvi://open/fun', 'zorvi://fun', 'zorvi://open/x/fun']) void followCampaignLink(link)
  // Checked before any timer runs: the home page has to open synchronously.
  expect(navigator.top?.name).toBe('/Home')
  await vi.runAllTimersAsync()
  // Just the first link has `/fun` as its path. For the others, `linkPath` returns an empty string
  // and `/x/fun`.
  expect(listener.mock.calls).toEqual([[{ target: 'fun' }]])
  unsubscribe()
  vi.useRealTimers()
})
