// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { getPlanAndCredits } from '../../model/plan/planCalls'
import { getDevelopedCountries } from '../../model/referral/referralCalls'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { InsufficientCreditsDialog } from '../insufficientCreditsDialog'
import { loadCreditsSheetData } from './loadCreditsSheetData'

await S.load('en')
const countryCode = vi.spyOn(IAPStoreUtil, 'getCountryCode')
const events: string[] = []

beforeEach(() => {
  locator.delete(StorageService)
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  locator.delete(AnalyticsManager)
  const event = (name: string) => events.push(name)
  locator.put(AnalyticsManager, () => ({ event }) as unknown as AnalyticsManager)
  events.length = 0
})

test.each([
  ['', ['US'], true],
  ['', new ErrorResponse(500), true],
  ['USA', ['DE', 'US'], true],
  ['USA', ['DE'], false],
  ['USA', new ErrorResponse(500), false],
])('from "%s", where credits are given in %j, friends can be invited: %s', async (country, answer, can) => {
  countryCode.mockResolvedValue(country)
  fakeBackend(
    [getPlanAndCredits, () => ({ remaining: { daily_credits: 5 } })],
    [getDevelopedCountries, () => answer],
  )
  const gathered = await loadCreditsSheetData('work', () => false)
  expect([gathered?.plan.totalCredits, gathered?.canInvite]).toEqual(['5', can])
})

test('two refusals at once open one sheet; without the credits there is none', async () => {
  countryCode.mockResolvedValue('')
  for (const name of ['/Home', '/Chat']) void navigator.push({ name, kind: 'page', render: () => null })
  fakeBackend([getPlanAndCredits, () => new ErrorResponse()])
  await InsufficientCreditsDialog.show('work', '60')
  expect([navigator.top?.name, snackBar.current?.text]).toEqual([
    '/Chat',
    'Request timed out. Please try again.',
  ])
  expect(events).toEqual(['credits_insufficient_show'])

  fakeBackend([getPlanAndCredits, () => ({})])
  const shows = ['60', '40'].map((cost) => InsufficientCreditsDialog.show('work', cost))
  await Promise.all(shows)
  await InsufficientCreditsDialog.show('work')
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/Home', '/Chat', '/InsufficientCreditsDialog'])
  expect(events.filter((event) => event === 'credit_inf_pop')).toHaveLength(1)
})
