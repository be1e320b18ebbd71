// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import * as toasts from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { getPlans, getSubscriptionStatus } from '../../model/plan/planCalls'
import type { AppStore } from '../../platform/store/AppStore'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { SubscribeMemberLogic } from './SubscribeMemberLogic'

await S.load('en')

const plan = (name: string, duration: number) => ({
  id: 7,
  name,
  levels: name === 'Plus' ? 2 : 1,
  duration,
  android_product_id: `${name}${duration}`,
})
const catalogue = [plan('Basic', 1), plan('Plus', 1), plan('Plus', 3), plan('Plus', 12)]

async function load({
  plans = catalogue as object[],
  missing = '',
  active = undefined as string | undefined,
  products = async (ids: readonly string[]) =>
    ids
      .filter((id) => id !== missing)
      .map((id) => ({ id, price: '$1', rawPrice: 1, currencyCode: 'USD', title: id, description: '' })),
}) {
  vi.spyOn(IAPStoreUtil, 'store').mockResolvedValue({
    countryCode: async () => '',
    products,
  } as Partial<AppStore> as AppStore)
  fakeBackend(
    [getPlans, () => ({ plans })],
    [
      getSubscriptionStatus,
      () => ({ plan: catalogue.find((each) => each.android_product_id === active) ?? null }),
    ],
  )
  const member = new SubscribeMemberLogic()
  await member.loadSubscriptionData()
  return member
}

beforeEach(() => vi.restoreAllMocks())

test.each([
  ['nothing', '', 'Plus1', true],
  ['nothing, and the first isn’t sold', '', 'Plus3', true, 'Plus1'],
  ['a month', 'Plus1', 'Plus3', true],
  ['a month, and three aren’t sold', 'Plus1', 'Plus1', false, 'Plus3'],
  ['the longest', 'Plus12', 'Plus12', false],
])(
  'who has %s is offered the next longer way to pay',
  async (_, active, chosen, canUpgrade, missing = '') => {
    const member = await load({ active, missing })
    expect([member.selectedTab, member.selectedPlan?.androidProductId, member.canUpgrade]).toEqual([
      'Plus',
      chosen,
      canUpgrade,
    ])
  },
)

test('who has no plan can buy one of which the back end says neither level nor duration', async () => {
  const member = await load({ plans: [{ id: 7, name: 'Plus', android_product_id: 'Plus1' }] })
  expect([member.selectedPlan?.androidProductId, member.canUpgrade]).toEqual(['Plus1', true])
})

test('where nothing is sold, the plans close, and not what a notification has opened in their place', async () => {
  const open = (name: string) => void navigator.push({ name, kind: 'page', render: () => null })
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
  open('/SubscribeMemberPage')
  await load({ plans: [] })
  navigator.popToFirst()
  open('/GroupChatMessagePage')
  await new Promise((resolve) => setTimeout(resolve))
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/Home', '/GroupChatMessagePage'])
})

test('a store that doesn’t answer is asked again, and is none that is missing', async () => {
  const said = vi.spyOn(toasts, 'showFailToast').mockReturnValue(undefined)
  navigator.replaceAll({ name: '/SubscribeMemberPage', kind: 'page', render: () => null })
  const products = vi.fn(async () => Promise.reject(new Error('Busy')))
  const member = await load({ products })
  await member.loadSubscriptionData({ isRepeated: true })
  expect([products.mock.calls.length, member.hasFailed, said.mock.calls.length]).toEqual([2, true, 1])
  expect(navigator.top?.name).toBe('/SubscribeMemberPage')
})

test('what is chosen while the plans are fetched again stays chosen; the next time begins anew', async () => {
  const member = await load({ active: 'Plus1' })
  const again = member.loadSubscriptionData()
  member.selectTab('Basic')
  await again
  expect(member.selectedTab).toBe('Basic')
  member.selectTab('Plus')
  expect(member.selectedPlan?.androidProductId).toBe('Plus3')

  member.selectTab('Basic')
  await member.loadSubscriptionData()
  expect(member.selectedTab).toBe('Plus')
})

test('plans are read leniently where they are shown, and strictly where they are bought', async () => {
  const description = ['Credits', { text: 'Films', videoUrl: '/film', width: 9, height: 16 }, 3]
  const member = await load({
    plans: [{ ...plan('Basic', 1), description, regulation: '{"research_counts":3}' }],
  })
  expect(member.selectedTab).toBe('Basic')
  expect(member.selectedPlan?.description).toEqual([
    { text: 'Credits', iconUrl: '' },
    { text: 'Films', iconUrl: '', videoUrl: '/film', width: 9, height: 16 },
    { text: '3', iconUrl: '' },
  ])
  for (const wrong of [{ levels: '2' }, { regulation: 'none' }, { regulation: '{"research_counts":"3"}' }]) {
    expect(getPlans.response.read({ plans: [{ ...plan('Plus', 1), ...wrong }] })).toBeUndefined()
  }
})
