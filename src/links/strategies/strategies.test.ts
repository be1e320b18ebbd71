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
import { redeemInvitationCode } from '../../model/referral/referralCalls'
import { appLinks } from '../../platform/appLinks/appLinks'
import { GlobalAppLinkUtils } from '../GlobalAppLinkUtils'
import { followReferralLink } from './AppLinkReferralStrategy'
import { followSingularLink } from './AppLinkSingularStrategy'
import { followTemplateShareLink } from './AppLinkTemplateShareStrategy'

const showSnackBar = vi.spyOn(snackBar, 'show').mockReturnValue()
beforeEach(async () => {
  await S.load('en')
  signInTestUser('ana')
  showSnackBar.mockClear()
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
})
const redeemPath = '/api/invitation/code/:code/redeem'

test.each([
  [
    'https://a.test/filter/c/?userid=u',
    'artifact/record_share',
    { conversation_id: 'c', sharer_user_id: 'u' },
  ],
  ['https://a.test/filter/c?userid=u&group_id=g', 'get_group_info', { group_id: 'g' }],
  ['https://a.test/filter/?userid=u', undefined, {}],
  ['zorvi://filter/c?userid=u', undefined, {}],
])('for the work behind %s, it asks %s and no more', async (link, path, question) => {
  const asked = fakeBackend()
  await followTemplateShareLink(link)
  expect(asked).toMatchObject(path ? [[`/api/group_chat/${path}`, question]] : [])
  expect([navigator.top?.name, showSnackBar.mock.calls]).toEqual(['/Home', []])
})

test.each([
  ['https://a.test/referral/A%20B?sender=1', { success: false }, 'A B', 'Verification failed'],
  ['zorvi://open/referral/AB', new ErrorResponse(404), 'AB', 'Please enter a valid invitation code'],
  ['https://a.test/referral/AB', new ErrorResponse(), 'AB', 'Network connection lost'],
  ['https://a.test/referral/', {}, undefined, undefined],
  ['https://a.test/referral/%2e%2e', {}, undefined, undefined],
])('%s shows the referral centre, and why its code is refused', async (link, answer, code, told) => {
  const asked = fakeBackend([redeemInvitationCode, () => answer])
  locator.find(ApiProvider).token = 'Bearer token'
  await followReferralLink(link)
  expect(asked).toEqual(code ? [[redeemPath, { code }]] : [])
  expect([navigator.top?.name, showSnackBar.mock.lastCall?.[0].text]).toEqual(['/InvitationCenterPage', told])
})

test('the referral centre opens over nothing that somebody has turned to while their code was redeemed', async () => {
  fakeBackend([redeemInvitationCode, () => ({ success: true })])
  locator.find(ApiProvider).token = 'Bearer token'
  const followed = followReferralLink('https://a.test/referral/AB')
  void navigator.push({ name: '/Chat', kind: 'page', render: () => null })
  await followed
  expect(navigator.top?.name).toBe('/Chat')
})

test('a code that wasn’t redeemed is tried again with the next home page, which tells only news', async () => {
  let answer: object = new ErrorResponse()
  const asked = fakeBackend([redeemInvitationCode, () => answer])
  const told: unknown[] = []
  const openHome = async () => {
    showSnackBar.mockClear()
    navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
    locator.find(ApiProvider).token = 'Bearer token'
    GlobalAppLinkUtils.onInitHandleAppLinks()
    await vi.waitFor(() => expect(asked).toHaveLength(told.length + 1))
    await new Promise((resolve) => setTimeout(resolve))
    told.push([navigator.top?.name, showSnackBar.mock.lastCall?.[0].text])
    GlobalAppLinkUtils.onSignedOut()
  }
  appLinks.pendingLink = 'https://a.test/referral/AB'
  const refusal = { success: false }
  for (const next of [answer, answer, refusal, refusal, answer, refusal, { success: true }]) {
    answer = next
    await openHome()
  }
  expect(told).toEqual([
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

test('a campaign leads to a tab of the home page, from wherever the user is', async () => {
  vi.useFakeTimers()
  const told = vi.fn()
  const stop = eventBus.on(SingularDeepLinkEvent, told)
  void navigator.push({ name: '/Chat', kind: 'page', render: () => null })
  for (const link of ['zorvi://open/fun', 'zorvi://fun', 'zorvi://open/x/fun']) void followSingularLink(link)
  expect(navigator.top?.name).toBe('/Home')
  await vi.runAllTimersAsync()
  expect(told.mock.calls).toEqual([[{ target: 'fun' }]])
  stop()
  vi.useRealTimers()
})
