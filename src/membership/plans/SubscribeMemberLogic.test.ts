// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import * as toasts from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { getActiveSubscription, getPlans } from '../../model/plan/planEndpoints'
import type { AppStore } from '../../platform/store/AppStore'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { SubscribeMemberLogic } from './SubscribeMemberLogic'

await S.load('en')

/**
 * All plans share one ID, so the tests tell them apart by product ID, such as “Plus12” for the
 * yearly Plus plan.
 */
const plan = (name: string, duration: number) => ({
  id: 7,
  name,
  levels: name === 'Plus' ? 2 : 1,
  duration,
  android_product_id: `${name}${duration}`,
})
const catalog = [plan('Basic', 1), plan('Plus', 1), plan('Plus', 3), plan('Plus', 12)]

async function load({
  plans = catalog as object[],
  missing = '',
  active = undefined as string | undefined,
  products = async (ids: readonly string[]) =>
    ids
      .filter((id) => id !== missing)
      .map((id) => ({ id, price: '$1', rawPrice: 1, currencyCode: 'USD', title: id, description: '' })),
}) {
  // Contains just the store methods that loading needs, hence the cast. A product named by
  // `missing` is left out, as if the store didn't sell it.
  vi.spyOn(IAPStoreUtil, 'store').mockResolvedValue({
    countryCode: async () => '',
    products,
  } as Partial<AppStore> as AppStore)
  fakeBackend(
    [getPlans, () => ({ plans })],
    [
      getActiveSubscription,
      () => ({ plan: catalog.find((plan) => plan.android_product_id === active) ?? null }),
    ],
  )
  const logic = new SubscribeMemberLogic()
  await logic.loadSubscriptionData()
  return logic
}

// Removes the spies of the previous test from the shared modules. `load` replaces the store again
// for each test.
beforeEach(() => vi.restoreAllMocks())

// The expected offer is the shortest Plus plan for sale, or the next longer one for a user who has
// Plus. If the store lacks Plus3, a user with Plus1 stays at Plus1 and can't buy, rather than
// being offered Plus12. Nothing is longer than Plus12.
test.each([
  ['no plan', '', 'Plus1', true],
  ['no plan, if the store lacks the monthly one', '', 'Plus3', true, 'Plus1'],
  ['a monthly plan', 'Plus1', 'Plus3', true],
  ['a monthly plan, if the store lacks the quarterly one', 'Plus1', 'Plus1', false, 'Plus3'],
  ['a yearly plan', 'Plus12', 'Plus12', false],
])(
  'for a user with %s, selects $2 (can be bought: $3)',
  async (_, active, offered, canUpgrade, missing = '') => {
    const logic = await load({ active, missing })
    expect([logic.selectedTab, logic.selectedPlan?.androidProductId, logic.canUpgrade]).toEqual([
      'Plus',
      offered,
      canUpgrade,
    ])
  },
)

test('a user without a plan can buy one that has neither a level nor a duration', async () => {
  const logic = await load({ plans: [{ id: 7, name: 'Plus', android_product_id: 'Plus1' }] })
  expect([logic.selectedPlan?.androidProductId, logic.canUpgrade]).toEqual(['Plus1', true])
})

test('if nothing is for sale, closes the plans page, but no page that was opened meanwhile', async () => {
  const open = (name: string) => void navigator.push({ name, kind: 'page', render: () => null })
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
  open('/SubscribeMemberPage')
  await load({ plans: [] })
  // Leaves the plans page right after loading and opens another one, before any timer can run.
  navigator.popToFirst()
  open('/GroupChatMessagePage')
  // Lets pending timers run first, so that a delayed attempt to close the plans page would show in
  // the stack.
  await new Promise((resolve) => setTimeout(resolve))
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/Home', '/GroupChatMessagePage'])
})

test('if the store doesn’t respond, shows an error only once and keeps the plans page open', async () => {
  const showFailToast = vi.spyOn(toasts, 'showFailToast').mockReturnValue(undefined)
  navigator.replaceAll({ name: '/SubscribeMemberPage', kind: 'page', render: () => null })
  const products = vi.fn(async () => Promise.reject(new Error('Busy')))
  const logic = await load({ products })
  // The first attempt, inside `load`, shows the error. This automatic one asks the store again and
  // fails too, but must not repeat the toast.
  await logic.loadSubscriptionData({ isAutoRetry: true })
  expect([products.mock.calls.length, logic.hasFailed, showFailToast.mock.calls.length]).toEqual([2, true, 1])
  expect(navigator.top?.name).toBe('/SubscribeMemberPage')
})

test('keeps a plan that was selected during a reload, and resets the selection at the next one', async () => {
  const logic = await load({ active: 'Plus1' })
  // Not awaited, so that the tab is selected while the reload is running.
  const reloading = logic.loadSubscriptionData()
  logic.selectTab('Basic')
  await reloading
  expect(logic.selectedTab).toBe('Basic')
  logic.selectTab('Plus')
  // The active plan is Plus1, so returning to this tab selects the next longer plan.
  expect(logic.selectedPlan?.androidProductId).toBe('Plus3')

  // This selection is made before the reload starts, so unlike the one above it is discarded.
  logic.selectTab('Basic')
  await logic.loadSubscriptionData()
  expect(logic.selectedTab).toBe('Plus')
})

test('accepts malformed items in a plan’s description, but no malformed level or quotas', async () => {
  // A plain string and a number become items with just a text, while the object keeps its video
  // and size.
  const description = ['Credits', { text: 'Films', videoUrl: '/film', width: 9, height: 16 }, 3]
  const logic = await load({
    plans: [{ ...plan('Basic', 1), description, regulation: '{"research_counts":3}' }],
  })
  expect(logic.selectedTab).toBe('Basic')
  expect(logic.selectedPlan?.description).toEqual([
    { text: 'Credits', iconUrl: '' },
    { text: 'Films', iconUrl: '', videoUrl: '/film', width: 9, height: 16 },
    { text: '3', iconUrl: '' },
  ])
  // Each case spoils a single field: a level as text, a regulation that isn't JSON, and a quota as
  // text. One such plan makes the whole response unreadable, instead of being skipped.
  for (const malformedFields of [
    { levels: '2' },
    { regulation: 'none' },
    { regulation: '{"research_counts":"3"}' },
  ]) {
    expect(getPlans.response.read({ plans: [{ ...plan('Plus', 1), ...malformedFields }] })).toBeUndefined()
  }
})
