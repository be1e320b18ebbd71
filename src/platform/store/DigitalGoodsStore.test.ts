// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import type { StorePurchase } from './AppStore'
import { DigitalGoodsStore } from './DigitalGoodsStore'

/**
 * Runs the store against a fake goods service and a fake `PaymentRequest`, so each test decides
 * how a payment ends and which purchases the service lists. An app restart is a second store over
 * the same `localStorage`: the in-memory payment is lost, while the saved account ids remain.
 * Reports arrive asynchronously, so tests wait for them.
 */
const plus = {
  itemId: 'plus',
  title: 'Plus',
  description: 'Zorvi Plus',
  price: { value: '9.99', currency: 'USD' },
  subscriptionPeriod: 'P1M',
  introductoryPrice: { value: '4.99', currency: 'USD' },
  introductoryPricePeriod: 'P1M',
}
const owned: { itemId: string; purchaseToken: string }[] = []
/**
 * Hands out the `owned` array itself, so a later push is visible to stores that already exist. It
 * must therefore be emptied in place, not replaced.
 */
const goods = { getDetails: async () => [plus], listPurchases: async () => owned }

/** Outcome of the browser's payment sheet. */
let pay: () => Promise<unknown> = () => new Promise(() => {})
const requests: unknown[] = []
vi.stubGlobal(
  'PaymentRequest',
  class {
    show = () => pay()
    constructor(methods: { data: unknown }[]) {
      requests.push(methods[0]!.data)
    }
  },
)

beforeEach(() => {
  localStorage.clear()
  owned.length = 0
})

/** Simulates an app start, and collects the purchases that the store reports. */
function startApp() {
  const reported: StorePurchase[] = []
  const store = new DigitalGoodsStore(goods)
  store.onPurchasesChanged((purchases) => reported.push(...purchases))
  return { store, reported }
}

test('reports a purchase at the next start if the app was killed, until the purchase is completed', async () => {
  const { store } = startApp()
  const [product] = await store.products(['plus'])
  // The first phase sets the product's price, here the introductory one: 4.99 becomes 4,990,000
  // micros and is divided back to 4.99.
  expect(product).toMatchObject({ price: '$4.99', rawPrice: 4.99, currencyCode: 'USD' })
  expect(product!.offers![0]!.map(({ formattedPrice }) => formattedPrice)).toEqual(['$4.99', '$9.99'])
  await store.buy(product!, 'order-1')
  owned.push({ itemId: 'plus', purchaseToken: 'token' })

  const next = startApp()
  await vi.waitFor(() => expect(next.reported).toHaveLength(1))
  expect(next.reported[0]).toMatchObject({
    status: 'purchased',
    receipt: { purchaseToken: 'token', accountId: 'order-1' },
    isUnfinished: true,
  })
  await next.store.complete(next.reported[0]!)
  // Completing deletes the saved account id. The service still lists the purchase, but without
  // that record it counts as finished.
  expect(await next.store.ownedPurchases()).toMatchObject([{ isUnfinished: false }])
})

test.each([
  ['canceled', new DOMException('', 'AbortError')],
  ['error', new Error('no network')],
])('replaces a subscription, and reports a failed payment as "%s"', async (status, failure) => {
  pay = () => Promise.reject(failure)
  const { store, reported } = startApp()
  const [product] = await store.products(['plus'])
  const old = {
    ...(await store.ownedPurchases())[0]!,
    productId: 'basic',
    receipt: { purchaseToken: 'old', productId: 'basic' },
  }
  await store.buy(product!, 'order-1', { purchase: old, mode: 'DEFERRED' })
  await vi.waitFor(() => expect(reported).toMatchObject([{ status }]))
  expect(requests.at(-1)).toEqual({
    sku: 'plus',
    oldSku: 'basic',
    purchaseToken: 'old',
    prorationMode: 'deferred',
  })
})

test('ignores a second purchase while the payment sheet is open, and lists the first as pending', async () => {
  let cancel = (_: DOMException) => {}
  pay = () => new Promise((_, reject) => (cancel = reject))
  const { store, reported } = startApp()
  const [product] = await store.products(['plus'])
  await store.buy(product!, 'order-1')
  // If the second call opened a sheet, it would fail at once and report "canceled", so the empty
  // `reported` below proves that it didn't.
  pay = () => Promise.reject(new DOMException('', 'AbortError'))
  await store.buy(product!, 'order-2')
  expect(await store.ownedPurchases()).toMatchObject([{ status: 'pending', productId: 'plus' }])
  expect(reported).toEqual([])

  owned.push({ itemId: 'plus', purchaseToken: 'token' })
  // A new store knows the account id only from storage, so "order-1" shows that the ignored call
  // didn't overwrite it.
  expect((await startApp().store.ownedPurchases())[0]!.receipt.accountId).toBe('order-1')
  cancel(new DOMException('', 'AbortError'))
  await vi.waitFor(() => expect(reported).toMatchObject([{ status: 'canceled' }]))
  // The pending entry is gone after the cancellation, leaving just the listed purchase.
  expect(await store.ownedPurchases()).toHaveLength(1)
})
