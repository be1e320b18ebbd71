// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { BuySuccessEvent } from '../../core/events/BuySuccessEvent'
import { loadingIndicator } from '../../core/feedback/loadingIndicator'
import * as toasts from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { createOrder, getPlans, getSubscriptionStatus, verifyPurchase } from '../../model/plan/planCalls'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import type { AppStore, OwnedPurchase, StorePurchase } from '../../platform/store/AppStore'
import { cancelPurchaseRetry, completePendingPurchases } from '../../user/plan/completePendingPurchases'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { storedPlan } from '../../user/plan/storedPlan'
import { PurchaseFlow } from './PurchaseFlow'
import { SubscribeMemberLogic } from './SubscribeMemberLogic'

await S.load('en')
const shownToasts: string[] = []
for (const name of ['showFailToast', 'showInfoToast', 'showSuccessToast'] as const) {
  vi.spyOn(toasts, name).mockImplementation(
    (text: string) => void shownToasts.push(`${name.slice(4, -5)}: ${text}`),
  )
}

const plan = (id: string, name: string, levels: number, duration: number) => ({
  id,
  name,
  levels,
  duration,
  android_product_id: id,
})
const plans = [
  plan('basic1', 'Basic', 1, 1),
  plan('basic12', 'Basic', 1, 12),
  plan('plus1', 'Plus', 2, 1),
  plan('plus12', 'Plus', 2, 12),
]
const prices: Record<string, number> = { basic1: 5, basic12: 5, plus1: 9, plus12: 90 }

const purchase = (productId: string, details: Partial<OwnedPurchase> = {}): OwnedPurchase => ({
  status: 'purchased',
  productId,
  receipt: { purchaseToken: `secret-${productId}`, productId, orderId: 'store-1', accountId: 'order-0' },
  isUnfinished: true,
  isAutoRenewing: true,
  ...details,
})

/** A store that somebody has bought in before, and the page that is open on it. */
async function openPage({
  owned = [] as OwnedPurchase[],
  backend = { verifies: true } as { verifies: boolean; answer?: () => Promise<object> },
  active = undefined as string | undefined,
} = {}) {
  let tell: (purchases: StorePurchase[]) => void = () => {}
  const store = {
    countryCode: async () => 'US',
    products: async (ids: readonly string[]) =>
      ids.map((id) => ({
        id,
        price: `$${prices[id]}`,
        rawPrice: prices[id]!,
        currencyCode: 'USD',
        title: id,
        description: '',
      })),
    ownedPurchases: async () => owned,
    complete: vi.fn(async () => {}),
    buy: vi.fn<AppStore['buy']>(async () => {}),
    onPurchasesChanged(listener: typeof tell) {
      tell = listener
      const unfinished = owned.filter(({ isUnfinished }) => isUnfinished)
      if (unfinished.length) listener(unfinished)
      return () => {}
    },
  }
  vi.spyOn(IAPStoreUtil, 'store').mockResolvedValue(store)
  const held = plans.find(({ id }) => id === active)
  const asked = fakeBackend(
    [getPlans, () => ({ plans })],
    [getSubscriptionStatus, () => ({ plan: held ?? null })],
    [createOrder, () => ({ order_id: 'order-1' })],
    [verifyPurchase, () => (backend.verifies ? (backend.answer?.() ?? {}) : new ErrorResponse(500))],
  )
  const member = new SubscribeMemberLogic()
  await member.loadSubscriptionData()
  const onHandled = vi.fn()
  const exchange = new PurchaseFlow(member, onHandled)
  await exchange.connectToStore()
  const timesVerified = () => asked.filter(([path]) => path === verifyPurchase.path).length
  return {
    store,
    member,
    exchange,
    onHandled,
    asked,
    timesVerified,
    tell: (each: StorePurchase[]) => tell(each),
  }
}

beforeEach(() => {
  locator.delete(StorageService)
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  shownToasts.length = 0
  inAppLogUtil.clearLogs()
})

test('what was paid before the app was killed is granted when the page opens; told twice, it is granted once', async () => {
  const announced = vi.fn()
  const stop = eventBus.on(BuySuccessEvent, announced)
  const paid = purchase('plus1')
  const { store, onHandled, asked, timesVerified, tell } = await openPage({ owned: [paid] })
  tell([paid, paid])
  await vi.waitFor(() => expect(store.complete).toHaveBeenCalledTimes(3))

  expect(timesVerified()).toBe(1)
  expect(asked.find(([path]) => path === verifyPurchase.path)![1]).toMatchObject({
    purchase_token: 'secret-plus1',
    product_id: 'plus1',
    order_id: 'store-1',
    zorvi_order_id: 'order-0',
  })
  expect(onHandled).toHaveBeenCalledOnce()
  expect(announced).toHaveBeenCalledOnce()
  expect(shownToasts).toEqual(['Success: Subscription Successful!'])
  expect(JSON.stringify(inAppLogUtil.logs)).not.toContain('secret')
  stop()
})

test('a purchase that the back end doesn’t confirm stays open with the store, and the next look of somebody signed in grants it', async () => {
  const paid = purchase('plus1')
  const owned: OwnedPurchase[] = []
  const backend = { verifies: false }
  const { store, onHandled, tell } = await openPage({ owned, backend })
  owned.push(paid)
  tell([paid])
  await vi.waitFor(() =>
    expect(shownToasts).toEqual(['Fail: Network error, please restore your subscription']),
  )
  expect(onHandled).toHaveBeenCalledOnce()

  const { storage } = locator.find(StorageService)
  storage.set('userInfoData', '{"id":"1"}')
  await completePendingPurchases()
  cancelPurchaseRetry()
  expect(store.complete).not.toHaveBeenCalled()

  backend.verifies = true
  storage.remove('userInfoData')
  await completePendingPurchases()
  expect(store.complete).not.toHaveBeenCalled()
  storage.set('userInfoData', '{"id":"1"}')
  await completePendingPurchases()
  expect(store.complete).toHaveBeenCalledExactlyOnceWith(paid)
  expect(shownToasts.at(-1)).toBe('Success: Subscription Successful!')
})

test('what was paid and never confirmed is confirmed by the next tap on “Upgrade”, which buys nothing', async () => {
  const paid = purchase('plus1')
  const backend = { verifies: false }
  const { store, exchange } = await openPage({ owned: [paid], backend })
  await vi.waitFor(() => expect(shownToasts).toHaveLength(1))

  await exchange.handleUpgrade()
  await vi.waitFor(() => expect(shownToasts).toHaveLength(2))
  backend.verifies = true
  await exchange.handleUpgrade()
  await vi.waitFor(() => expect(store.complete).toHaveBeenCalledExactlyOnceWith(paid))
  expect(shownToasts.at(-1)).toBe('Success: Subscription Successful!')
  expect(loadingIndicator.text).toBeUndefined()
  expect(store.buy).not.toHaveBeenCalled()
})

test('nothing is bought while the store can’t tell what is owned: it would be paid beside that', async () => {
  const { store, exchange } = await openPage({ active: 'basic1' })
  store.ownedPurchases = () => Promise.reject(new Error('Failed to fetch'))
  await exchange.handleUpgrade()
  expect(shownToasts).toEqual(['Fail: Network connection failed. Please try again.'])
  expect([store.buy.mock.calls, loadingIndicator.text]).toEqual([[], undefined])
})

test('plans that arrive leave a purchase that is beginning covered, and who goes back buys nothing', async () => {
  const { store, member, exchange } = await openPage()
  let tell = (_: OwnedPurchase[]) => {}
  store.ownedPurchases = () => new Promise((resolve) => (tell = resolve))
  const buying = exchange.handleUpgrade()
  await member.loadSubscriptionData()
  expect(loadingIndicator.text).toBe('')
  exchange.dispose()
  tell([])
  await buying
  expect([store.buy.mock.calls, loadingIndicator.text, shownToasts]).toEqual([[], undefined, []])
})

test('while a payment is pending the page says so; a cancelled one leaves no trace', async () => {
  const { onHandled, timesVerified, tell } = await openPage()
  tell([purchase('plus1', { status: 'pending', isUnfinished: false })])
  await vi.waitFor(() => expect(loadingIndicator.text).toBe('Pending'))
  tell([{ status: 'canceled', productId: 'plus1', isUnfinished: false }])
  await vi.waitFor(() => expect(loadingIndicator.text).toBeUndefined())
  expect([onHandled.mock.calls.length, timesVerified(), shownToasts]).toEqual([0, 0, []])
})

test('a purchase that is confirmed after the page was left leaves alone what covers another one', async () => {
  let confirm = (_: object) => {}
  const { exchange, timesVerified, tell } = await openPage({
    backend: { verifies: true, answer: () => new Promise((resolve) => (confirm = resolve)) },
  })
  tell([purchase('plus1'), purchase('basic1')])
  await vi.waitFor(() => expect(timesVerified()).toBe(1))
  exchange.dispose()
  loadingIndicator.show('Saving…')
  confirm({})
  await vi.waitFor(() => expect(timesVerified()).toBe(2))
  expect(loadingIndicator.text).toBe('Saving…')
  loadingIndicator.dismiss()
})

test.each([
  ['nothing', undefined, 'plus1', undefined],
  ['a smaller plan', 'basic12', 'plus1', 'CHARGE_PRORATED_PRICE'],
  ['a larger plan', 'plus1', 'basic12', 'DEFERRED'],
  ['a shorter time', 'plus1', 'plus12', 'CHARGE_PRORATED_PRICE'],
  ['a longer time', 'plus12', 'plus1', 'DEFERRED'],
  ['a plan that is no longer sold', 'old', 'basic1', 'DEFERRED'],
])('who has %s buys by an order, in place of what is paid for now', async (_, active, chosen, mode) => {
  const owned = active ? [purchase(active, { isUnfinished: false })] : []
  const { store, member, exchange, asked } = await openPage({ owned, active })
  const wanted = member.catalogue!.plans.find(({ id }) => id === chosen)!
  member.selectTab(wanted.name)
  member.selectPrice(wanted)
  await vi.waitFor(() => expect(member.canUpgrade).toBe(true))
  await exchange.handleUpgrade()

  const [product, accountId, replacement] = store.buy.mock.calls[0]!
  expect([product.id, accountId, replacement?.mode]).toEqual([chosen, active ? 'order-0' : 'order-1', mode])
  const order = asked.find(([path]) => path === createOrder.path)?.[1]
  expect(order).toEqual(
    active ? undefined : { type: 'plan', plan_id: chosen, country: 'USA', currency: '$9' },
  )
})

test.each([
  [{ purchased_app_id: 'dunu', purchased_platform: 'ios' }, /through Dunu/],
  [{ purchased_app_id: 'rilk', purchased_platform: 'ios' }, /via IOS/],
])('a plan that was bought elsewhere is changed there: %j', async (origin, text) => {
  const { store, exchange } = await openPage()
  storedPlan.saveUserRemaining(JSON.stringify(new PlanInfoModel(origin)))
  await exchange.handleUpgrade()
  expect(shownToasts).toEqual([expect.stringMatching(text)])
  expect(store.buy).not.toHaveBeenCalled()
})

test('the next plan’s price is the cheapest above the user’s own', async () => {
  await openPage()
  expect((await GlobalNetUtils.onFetchFirstCommodityPrice())?.id).toBe('basic1')
  expect(await GlobalNetUtils.onFetchNextLevelPrice(1)).toMatchObject({ level: 2, product: { id: 'plus1' } })
  expect(await GlobalNetUtils.onFetchNextLevelPrice(2)).toEqual({ level: 0 })
})
