// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { getPlanAndCredits } from '../../model/plan/planEndpoints'
import { getRewardedCountries } from '../../model/referral/referralEndpoints'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { InsufficientCreditsDialog } from '../insufficientCreditsDialog'
import { prepareInsufficientCreditsSheet } from './prepareInsufficientCreditsSheet'

await S.load('en')
const countryCode = vi.spyOn(IAPStoreUtil, 'getCountryCode')
const events: string[] = []

beforeEach(() => {
  locator.delete(StorageService)
  // Gives each test empty storage, so nothing that an earlier case saved can influence the next
  // one.
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  locator.delete(AnalyticsManager)
  const event = (name: string) => events.push(name)
  // Offers just `event` and records names without parameters. A call to another method of the
  // manager would throw.
  locator.put(AnalyticsManager, () => ({ event }) as unknown as AnalyticsManager)
  events.length = 0
})

// An unknown country gets the invitation even if the list of countries fails to load. A known one
// has to be in the list: "USA" matches "US" after conversion, but a failed request leaves an empty
// list and no match.
test.each([
  ['', ['US'], true],
  ['', new ErrorResponse(500), true],
  ['USA', ['DE', 'US'], true],
  ['USA', ['DE'], false],
  ['USA', new ErrorResponse(500), false],
])(
  'from country "%s", with invitations rewarded in %j, offers to invite friends: %s',
  async (country, response, canInvite) => {
    countryCode.mockResolvedValue(country)
    fakeBackend(
      [getPlanAndCredits, () => ({ remaining: { daily_credits: 5 } })],
      [getRewardedCountries, () => response],
    )
    // Reports the sheet as closed, so each case gets past the check for an open one.
    const sheetData = await prepareInsufficientCreditsSheet('work', () => false)
    expect([sheetData?.plan.totalCredits, sheetData?.canInvite]).toEqual(['5', canInvite])
  },
)

test('opens only one sheet at a time, and shows an error instead if the credits fail to load', async () => {
  countryCode.mockResolvedValue('')
  for (const name of ['/Home', '/Chat']) void navigator.push({ name, kind: 'page', render: () => null })
  fakeBackend([getPlanAndCredits, () => new ErrorResponse()])
  await InsufficientCreditsDialog.show('work', '60')
  expect([navigator.top?.name, snackBar.current?.text]).toEqual([
    '/Chat',
    'Request timed out. Please try again.',
  ])
  // The shortage is reported even though no sheet follows, and `credit_inf_pop` is absent because
  // no data was handed over.
  expect(events).toEqual(['credits_insufficient_show'])

  // An empty response still counts as a loaded plan, so the sheet opens.
  fakeBackend([getPlanAndCredits, () => ({})])
  // These two calls overlap, and the one after them starts when the sheet is already on the stack.
  // Together they may add one entry and one `credit_inf_pop`.
  const openings = ['60', '40'].map((cost) => InsufficientCreditsDialog.show('work', cost))
  await Promise.all(openings)
  await InsufficientCreditsDialog.show('work')
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/Home', '/Chat', '/InsufficientCreditsDialog'])
  expect(events.filter((event) => event === 'credit_inf_pop')).toHaveLength(1)
})
