// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { BuySuccessEvent } from '../../core/events/BuySuccessEvent'
import { progressPopup } from '../../core/feedback/progressPopup'
import * as toasts from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { createOrder, getActiveSubscription, getPlans, verifyPurchase } from '../../model/plan/planEndpoints'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import type { AppStore, OwnedPurchase, StorePurchase } from '../../platform/store/AppStore'
import { cancelPurchaseRetry, completeUnfinishedPurchases } from '../../user/plan/completeUnfinishedPurchases'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { storedPlanAndCredits } from '../../user/plan/storedPlanAndCredits'
import { PurchaseFlow } from './PurchaseFlow'
import { SubscribeMemberLogic } from './SubscribeMemberLogic'

// The expectations compare toasts with the English wording, so the texts have to be loaded before
// the first test runs.
await S.load('en')
const shownToasts: string[] = []
for (const name of ['showFailToast', 'showInfoToast', 'showSuccessToast'] as const) {
  // Cuts “show” and “Toast” off the function's name, so showFailToast('x') is recorded as “Fail:
  // x”.
  vi.spyOn(toasts, name).mockImplementation(
    (text: string) => void shownToasts.push(`${name.slice(4, -5)}: ${text}`),
  )
}

/**
 * The product ID equals the plan's ID, so one string finds the plan, its price and its purchase.
 */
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

/**
 * By default a paid purchase that still has to be completed. Its account ID “order-0” differs from
 * the “order-1” that the fake back end hands out, so a test can tell a reused order from a new
 * one.
 */
const purchase = (productId: string, details: Partial<OwnedPurchase> = {}): OwnedPurchase => ({
  status: 'purchased',
  productId,
  receipt: { purchaseToken: `secret-${productId}`, productId, orderId: 'store-1', accountId: 'order-0' },
  isUnfinished: true,
  isAutoRenewing: true,
  ...details,
})

/** Opens the plans page with a fake store and back end. `owned` are earlier purchases, `active` is the current plan. */
async function openPage({
  owned = [] as OwnedPurchase[],
  backend = { verifies: true } as { verifies: boolean; respond?: () => Promise<object> },
  active = undefined as string | undefined,
} = {}) {
  let listener: (purchases: StorePurchase[]) => void = () => {}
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
    // Reports unfinished purchases right during the subscription, so if `owned` contains one, its
    // handling is already queued when openPage returns.
    onPurchasesChanged(onPurchases: typeof listener) {
      listener = onPurchases
      const unfinished = owned.filter(({ isUnfinished }) => isUnfinished)
      if (unfinished.length) onPurchases(unfinished)
      return () => {}
    },
  }
  vi.spyOn(IAPStoreUtil, 'store').mockResolvedValue(store)
  // An ID that isn't in the catalog, such as “old”, finds nothing: the back end then reports no
  // plan, although the store may still list the purchase.
  const activePlan = plans.find(({ id }) => id === active)
  // The handlers read `backend` at each request, so a test can change `verifies` after the page
  // has opened.
  const requests = fakeBackend(
    [getPlans, () => ({ plans })],
    [getActiveSubscription, () => ({ plan: activePlan ?? null })],
    [createOrder, () => ({ order_id: 'order-1' })],
    [verifyPurchase, () => (backend.verifies ? (backend.respond?.() ?? {}) : new ErrorResponse(500))],
  )
  const logic = new SubscribeMemberLogic()
  // Has to come before any upgrade, because handleUpgrade takes the selected plan and its offer
  // from this logic and returns silently while canUpgrade is false.
  await logic.loadSubscriptionData()
  const onDelivered = vi.fn()
  const purchaseFlow = new PurchaseFlow(logic, onDelivered)
  await purchaseFlow.connectToStore()
  const countVerifications = () => requests.filter(([path]) => path === verifyPurchase.path).length
  return {
    store,
    logic,
    purchaseFlow,
    onDelivered,
    requests,
    countVerifications,
    reportPurchases: (purchases: StorePurchase[]) => listener(purchases),
  }
}

beforeEach(() => {
  locator.delete(StorageService)
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  // Emptied in place, because the spies keep pushing to this same array.
  shownToasts.length = 0
  inAppLogUtil.clearLogs()
})

test('grants a purchase from before the app was killed, and only once if the store reports it repeatedly', async () => {
  const onBuySuccess = vi.fn()
  const stop = eventBus.on(BuySuccessEvent, onBuySuccess)
  const paid = purchase('plus1')
  const { store, onDelivered, requests, countVerifications, reportPurchases } = await openPage({
    owned: [paid],
  })
  reportPurchases([paid, paid])
  // The purchase is reported once on subscribing and twice by the call above. The first pass
  // verifies it and remembers its token. The other two skip the verification but still complete
  // the purchase, which makes 1 + 2 = 3 calls.
  await vi.waitFor(() => expect(store.complete).toHaveBeenCalledTimes(3))

  expect(countVerifications()).toBe(1)
  // The receipt carries two order IDs: the store's own goes out as `order_id`, and the account ID
  // as `zorvi_order_id`.
  expect(requests.find(([path]) => path === verifyPurchase.path)![1]).toMatchObject({
    purchase_token: 'secret-plus1',
    product_id: 'plus1',
    order_id: 'store-1',
    zorvi_order_id: 'order-0',
  })
  expect(onDelivered).toHaveBeenCalledOnce()
  expect(onBuySuccess).toHaveBeenCalledOnce()
  expect(shownToasts).toEqual(['Success: Subscription Successful!'])
  // The purchase token starts with “secret”, so this fails if the token gets into the log. The
  // product ID and the status may be logged.
  expect(JSON.stringify(inAppLogUtil.logs)).not.toContain('secret')
  stop()
})

test('keeps an unverified purchase unfinished, and grants it at the next check while a user is signed in', async () => {
  const paid = purchase('plus1')
  const owned: OwnedPurchase[] = []
  const backend = { verifies: false }
  const { store, onDelivered, reportPurchases } = await openPage({ owned, backend })
  // Added only after connecting, or the fake store would report the purchase on subscribing as
  // well, and a second failure toast would appear. The store holds the same array, so later checks
  // find the purchase.
  owned.push(paid)
  reportPurchases([paid])
  await vi.waitFor(() =>
    expect(shownToasts).toEqual(['Fail: Network error, please restore your subscription']),
  )
  // The callback runs before the back end is asked, so it is called even though the verification
  // fails.
  expect(onDelivered).toHaveBeenCalledOnce()

  const { storage } = locator.find(StorageService)
  storage.set('userInfoData', '{"id":"1"}')
  await completeUnfinishedPurchases()
  cancelPurchaseRetry()
  expect(store.complete).not.toHaveBeenCalled()

  // The back end would accept the purchase from here on, so only the missing user data keeps the
  // next check from completing it.
  backend.verifies = true
  storage.remove('userInfoData')
  await completeUnfinishedPurchases()
  expect(store.complete).not.toHaveBeenCalled()
  storage.set('userInfoData', '{"id":"1"}')
  await completeUnfinishedPurchases()
  expect(store.complete).toHaveBeenCalledExactlyOnceWith(paid)
  expect(shownToasts.at(-1)).toBe('Success: Subscription Successful!')
})

test('“Upgrade” verifies an earlier purchase instead of buying again', async () => {
  const paid = purchase('plus1')
  const backend = { verifies: false }
  const { store, purchaseFlow } = await openPage({ owned: [paid], backend })
  // Connecting has already reported the purchase, and its verification failed. Waiting for that
  // toast keeps it apart from the one that the upgrade causes.
  await vi.waitFor(() => expect(shownToasts).toHaveLength(1))

  await purchaseFlow.handleUpgrade()
  // handleUpgrade resolves once the purchase is queued, not once it is verified, so the result has
  // to be waited for.
  await vi.waitFor(() => expect(shownToasts).toHaveLength(2))
  backend.verifies = true
  await purchaseFlow.handleUpgrade()
  // A token is remembered only after a successful verification, so this purchase still counts as
  // unfulfilled and is sent again. Completing it is the step after the toast and the hidden
  // indicator, which makes the expectations below reliable.
  await vi.waitFor(() => expect(store.complete).toHaveBeenCalledExactlyOnceWith(paid))
  expect(shownToasts.at(-1)).toBe('Success: Subscription Successful!')
  expect(progressPopup.text).toBeUndefined()
  expect(store.buy).not.toHaveBeenCalled()
})

test('buys nothing if the store fails to list the owned purchases, as the user might pay twice', async () => {
  const { store, purchaseFlow } = await openPage({ active: 'basic1' })
  // Replaced after the page has opened, because handleUpgrade asks the store for a new list each
  // time. The user sees a translated text instead of this error's message, which only goes to the
  // log.
  store.ownedPurchases = () => Promise.reject(new Error('Failed to fetch'))
  await purchaseFlow.handleUpgrade()
  expect(shownToasts).toEqual(['Fail: Network connection failed. Please try again.'])
  expect([store.buy.mock.calls, progressPopup.text]).toEqual([[], undefined])
})

test('a purchase keeps its loading indicator until the page is closed, which cancels the purchase', async () => {
  const { store, logic, purchaseFlow } = await openPage()
  let resolveOwned = (_: OwnedPurchase[]) => {}
  // Holds handleUpgrade at the point where the indicator is shown and the list of owned purchases
  // is awaited, until the test resolves it.
  store.ownedPurchases = () => new Promise((resolve) => (resolveOwned = resolve))
  const upgrade = purchaseFlow.handleUpgrade()
  await logic.loadSubscriptionData()
  // An empty text means that the indicator is visible without a label, and undefined means that it
  // is hidden. The reload above must not hide it.
  expect(progressPopup.text).toBe('')
  purchaseFlow.dispose()
  // The list arrives after the page was closed. handleUpgrade checks for that after each wait
  // before buying, so it stops here without a purchase or a toast.
  resolveOwned([])
  await upgrade
  expect([store.buy.mock.calls, progressPopup.text, shownToasts]).toEqual([[], undefined, []])
})

test('shows that a payment is pending, and nothing once it is canceled', async () => {
  const { onDelivered, countVerifications, reportPurchases } = await openPage()
  reportPurchases([purchase('plus1', { status: 'pending', isUnfinished: false })])
  await vi.waitFor(() => expect(progressPopup.text).toBe('Pending'))
  // A canceled purchase has no receipt, so it only hides the indicator. Handling it also clears
  // the timer that the pending one started.
  reportPurchases([{ status: 'canceled', productId: 'plus1', isUnfinished: false }])
  await vi.waitFor(() => expect(progressPopup.text).toBeUndefined())
  expect([onDelivered.mock.calls.length, countVerifications(), shownToasts]).toEqual([0, 0, []])
})

test('a purchase that is verified after closing the page keeps another page’s loading indicator', async () => {
  let confirm = (_: object) => {}
  const { purchaseFlow, countVerifications, reportPurchases } = await openPage({
    backend: { verifies: true, respond: () => new Promise((resolve) => (confirm = resolve)) },
  })
  reportPurchases([purchase('plus1'), purchase('basic1')])
  // Two purchases were reported, but they are handled one at a time, so the second request waits
  // until the first is confirmed.
  await vi.waitFor(() => expect(countVerifications()).toBe(1))
  purchaseFlow.dispose()
  progressPopup.show('Saving…')
  confirm({})
  // The second request proves that the first purchase went through all its steps, including those
  // that would show and hide the indicator if the page were still open.
  await vi.waitFor(() => expect(countVerifications()).toBe(2))
  expect(progressPopup.text).toBe('Saving…')
  // The indicator is shared by all tests, so it mustn't stay visible.
  progressPopup.dismiss()
})

// Each row holds a description, the current plan, the selected one and the expected mode. The
// level decides first: from basic12 to plus1 it rises by 2 - 1 = 1, so the shorter duration
// doesn't matter. With equal levels the duration decides: from plus1 to plus12 it is 12 - 1 = 11.
// The unknown plan “old” counts as level 1 and duration 1, so basic1 gives 0, which is deferred
// rather than bought in addition.
test.each([
  ['no plan', undefined, 'plus1', undefined],
  ['a lower plan', 'basic12', 'plus1', 'CHARGE_PRORATED_PRICE'],
  ['a higher plan', 'plus1', 'basic12', 'DEFERRED'],
  ['a shorter billing period', 'plus1', 'plus12', 'CHARGE_PRORATED_PRICE'],
  ['a longer billing period', 'plus12', 'plus1', 'DEFERRED'],
  ['a plan that is no longer sold', 'old', 'basic1', 'DEFERRED'],
])('a user with %s buys $2 with replacement mode $3', async (_, active, selectedId, mode) => {
  // Must be finished, or handleUpgrade would verify this purchase instead of buying the selected
  // plan.
  const owned = active ? [purchase(active, { isUnfinished: false })] : []
  const { store, logic, purchaseFlow, requests } = await openPage({ owned, active })
  const selectedPlan = logic.catalog!.plans.find(({ id }) => id === selectedId)!
  // Selecting a tab also selects one of its plans, so the wanted plan has to be chosen afterwards.
  logic.selectTab(selectedPlan.name)
  logic.selectPrice(selectedPlan)
  await vi.waitFor(() => expect(logic.canUpgrade).toBe(true))
  await purchaseFlow.handleUpgrade()

  const [product, accountId, replacement] = store.buy.mock.calls[0]!
  expect([product.id, accountId, replacement?.mode]).toEqual([
    selectedId,
    active ? 'order-0' : 'order-1',
    mode,
  ])
  // A renewing purchase lends its account ID to the new one, so an order is created only for the
  // user without a plan. The store's country code “US” is sent as “USA”.
  const order = requests.find(([path]) => path === createOrder.path)?.[1]
  expect(order).toEqual(
    active ? undefined : { type: 'plan', plan_id: selectedId, country: 'USA', currency: '$9' },
  )
})

// The first origin matches both a known app and a known platform, and the app takes precedence.
// “rilk” isn't among the other apps, so the second origin falls back to the platform.
test.each([
  [{ purchased_app_id: 'dunu', purchased_platform: 'ios' }, /through Dunu/],
  [{ purchased_app_id: 'rilk', purchased_platform: 'ios' }, /via IOS/],
])(
  'doesn’t upgrade a plan that was bought elsewhere, but says where to change it: %j',
  async (origin, text) => {
    const { store, purchaseFlow } = await openPage()
    // The warning depends on this stored plan, not on the active subscription that the back end
    // reports.
    storedPlanAndCredits.saveUserRemaining(JSON.stringify(new PlanInfoModel(origin)))
    await purchaseFlow.handleUpgrade()
    expect(shownToasts).toEqual([expect.stringMatching(text)])
    expect(store.buy).not.toHaveBeenCalled()
  },
)

test('the next plan is the cheapest one above the user’s level', async () => {
  // Opened only for its fake store and back end, which the calls below use without the page.
  await openPage()
  expect((await GlobalNetUtils.onFetchFirstCommodityPrice())?.id).toBe('basic1')
  // Above level 1 there are plus1 for 9 and plus12 for 90, so plus1 is expected. Nothing is above
  // level 2, which gives level 0 without a product.
  expect(await GlobalNetUtils.onFetchNextLevelPrice(1)).toMatchObject({ level: 2, product: { id: 'plus1' } })
  expect(await GlobalNetUtils.onFetchNextLevelPrice(2)).toEqual({ level: 0 })
})
