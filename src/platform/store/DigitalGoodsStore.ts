import { getWebStorage } from '../storage/getWebStorage'
import type { AppStore, OwnedPurchase, Receipt, Replacement, StoreProduct, StorePurchase } from './AppStore'

interface Money {
  value: string
  currency: string
}

interface Item {
  itemId: string
  title: string
  description: string
  price: Money
  subscriptionPeriod?: string
  freeTrialPeriod?: string
  introductoryPrice?: Money
  introductoryPricePeriod?: string
}

interface DigitalGoodsService {
  getDetails(ids: readonly string[]): Promise<Item[]>
  listPurchases(): Promise<{ itemId: string; purchaseToken: string }[]>
}

interface WithDigitalGoods {
  getDigitalGoodsService?: (paymentMethod: string) => Promise<DigitalGoodsService>
}

const paymentMethod = 'https://play.google.com/billing'
const startedPurchasesKey = 'begunPurchases'

/**
 * The store that the app was installed from, if the browser supports the Digital Goods API. The API has no account ids
 * and doesn't know which purchases were completed, so both are saved here before the payment starts.
 */
export class DigitalGoodsStore implements AppStore {
  private readonly listeners = new Set<(purchases: StorePurchase[]) => void>()
  /** The purchase that the open payment sheet is for. */
  private activePurchase: OwnedPurchase | undefined

  constructor(private readonly goods: DigitalGoodsService) {}

  static async open(): Promise<AppStore | undefined> {
    try {
      const goods = await (window as WithDigitalGoods).getDigitalGoodsService?.(paymentMethod)
      return goods && new DigitalGoodsStore(goods)
    } catch {
      return undefined // the browser supports the API, but the app wasn't installed from the store
    }
  }

  /** The API doesn't reveal the country, and guessing could show a wrong price. */
  async countryCode(): Promise<string> {
    return ''
  }

  async products(ids: readonly string[]): Promise<StoreProduct[]> {
    return (await this.goods.getDetails(ids)).map(toProduct)
  }

  async buy(product: StoreProduct, accountId: string, replacement?: Replacement): Promise<void> {
    // The browser would reject a second payment sheet, which must not look like the outcome of the first.
    if (this.activePurchase) return
    const replaced = replacement?.purchase
    const data = {
      sku: product.id,
      ...(replaced && {
        oldSku: replaced.productId,
        purchaseToken: replaced.receipt.purchaseToken,
        prorationMode: replacement.mode === 'DEFERRED' ? 'deferred' : 'immediateAndChargeProratedPrice',
      }),
    }
    const total = { label: 'Total', amount: { currency: product.currencyCode, value: '0' } }
    const request = new PaymentRequest([{ supportedMethods: paymentMethod, data }], { total })
    startedPurchases.add(product.id, accountId)
    this.activePurchase = {
      status: 'pending',
      productId: product.id,
      receipt: { purchaseToken: '', productId: product.id, accountId },
      isUnfinished: false,
      isAutoRenewing: false,
    }
    void this.finish(request.show(), product.id, accountId)
  }

  /** Only deletes the local record: the back end acknowledges the purchase after verifying it. */
  async complete({ productId }: StorePurchase): Promise<void> {
    startedPurchases.remove(productId)
  }

  /** Includes the payment in progress, so that the app keeps checking it after the user has left the page. */
  async ownedPurchases(): Promise<OwnedPurchase[]> {
    const { activePurchase } = this
    const purchases = await this.goods.listPurchases()
    const accountIds = startedPurchases.all()
    const owned = purchases.map(({ itemId, purchaseToken }): OwnedPurchase => {
      const accountId = accountIds[itemId]
      return {
        status: 'purchased',
        productId: itemId,
        receipt: { purchaseToken, productId: itemId, ...(accountId && { accountId }) },
        isUnfinished: accountId !== undefined,
        isAutoRenewing: true, // the API lists no others
      }
    })
    return activePurchase ? [...owned, activePurchase] : owned
  }

  onPurchasesChanged(onPurchases: (purchases: StorePurchase[]) => void): () => void {
    this.listeners.add(onPurchases)
    this.ownedPurchases().then(
      (owned) => {
        const unfinished = owned.filter(({ isUnfinished }) => isUnfinished)
        if (unfinished.length && this.listeners.has(onPurchases)) onPurchases(unfinished)
      },
      () => {}, // the next start tries again
    )
    return () => this.listeners.delete(onPurchases)
  }

  private async finish(
    payment: Promise<PaymentResponse>,
    productId: string,
    accountId: string,
  ): Promise<void> {
    let purchase: StorePurchase
    try {
      const response = await payment
      const { purchaseToken, token } = response.details as Record<string, string | undefined>
      await response.complete('success')
      const receipt: Receipt = { purchaseToken: purchaseToken ?? token ?? '', productId, accountId }
      purchase = { status: 'purchased', productId, receipt, isUnfinished: true }
    } catch (error) {
      const isCancelled = (error as DOMException).name === 'AbortError'
      // After any other error, the payment may still go through. The next start finds out.
      if (isCancelled) startedPurchases.remove(productId)
      purchase = { status: isCancelled ? 'canceled' : 'error', productId, isUnfinished: false }
    }
    this.activePurchase = undefined
    for (const listener of this.listeners) listener([purchase])
  }
}

/** Account ids of purchases that were started but not completed, by product id. */
const startedPurchases = {
  all: (): Record<string, string> =>
    JSON.parse(getWebStorage('localStorage')?.getItem(startedPurchasesKey) ?? '{}'),
  add: (productId: string, accountId: string) =>
    getWebStorage('localStorage')?.setItem(
      startedPurchasesKey,
      JSON.stringify({ ...startedPurchases.all(), [productId]: accountId }),
    ),
  remove(productId: string) {
    const { [productId]: _, ...others } = startedPurchases.all()
    getWebStorage('localStorage')?.setItem(startedPurchasesKey, JSON.stringify(others))
  },
}

function toProduct(item: Item): StoreProduct {
  const { itemId: id, title, description, price, subscriptionPeriod, freeTrialPeriod } = item
  const phase = (billingPeriod: string, { value, currency }: Money) => ({
    billingPeriod,
    formattedPrice: new Intl.NumberFormat(navigator.language, { style: 'currency', currency }).format(
      Number(value),
    ),
    priceMicros: Math.round(Number(value) * 1_000_000),
  })
  const { introductoryPrice, introductoryPricePeriod = '' } = item
  const phases = [
    ...(freeTrialPeriod ? [phase(freeTrialPeriod, { ...price, value: '0' })] : []),
    ...(introductoryPrice ? [phase(introductoryPricePeriod, introductoryPrice)] : []),
    phase(subscriptionPeriod ?? '', price),
  ]
  const { formattedPrice, priceMicros } = phases[0]!
  return {
    id,
    price: formattedPrice,
    rawPrice: priceMicros / 1_000_000,
    currencyCode: price.currency,
    title,
    description,
    ...(subscriptionPeriod && { offers: [phases] }),
  }
}
