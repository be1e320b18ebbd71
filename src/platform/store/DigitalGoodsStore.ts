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
 * The store that the app was installed from, where the browser leads to it. It knows no account ids and doesn't say
 * what was completed, so that is remembered here, from before the payment on.
 */
export class DigitalGoodsStore implements AppStore {
  private readonly listeners = new Set<(purchases: StorePurchase[]) => void>()
  /** What the open purchase sheet is for. */
  private activePurchase: OwnedPurchase | undefined

  constructor(private readonly goods: DigitalGoodsService) {}

  static async open(): Promise<AppStore | undefined> {
    try {
      const goods = await (window as WithDigitalGoods).getDigitalGoodsService?.(paymentMethod)
      return goods && new DigitalGoodsStore(goods)
    } catch {
      return undefined // a browser that could, in an app that wasn't installed from there
    }
  }

  /** It doesn't tell, and a guess would be a guess at somebody's price. */
  async countryCode(): Promise<string> {
    return ''
  }

  async products(ids: readonly string[]): Promise<StoreProduct[]> {
    return (await this.goods.getDetails(ids)).map(toProduct)
  }

  async buy(product: StoreProduct, accountId: string, replacement?: Replacement): Promise<void> {
    // The browser refuses a second sheet, which mustn't pass for the end of the first.
    if (this.activePurchase) return
    const old = replacement?.purchase
    const data = {
      sku: product.id,
      ...(old && {
        oldSku: old.productId,
        purchaseToken: old.receipt.purchaseToken,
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

  /** The back end acknowledges what it has verified. */
  async complete({ productId }: StorePurchase): Promise<void> {
    startedPurchases.remove(productId)
  }

  /** With what is being paid: whoever has left the page meanwhile goes on asking for it. */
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
        isAutoRenewing: true, // it lists no others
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
      () => {}, // the next start asks again
    )
    return () => this.listeners.delete(onPurchases)
  }

  private async finish(
    paying: Promise<PaymentResponse>,
    productId: string,
    accountId: string,
  ): Promise<void> {
    let purchase: StorePurchase
    try {
      const response = await paying
      const { purchaseToken, token } = response.details as Record<string, string | undefined>
      await response.complete('success')
      const receipt: Receipt = { purchaseToken: purchaseToken ?? token ?? '', productId, accountId }
      purchase = { status: 'purchased', productId, receipt, isUnfinished: true }
    } catch (error) {
      const isCancelled = (error as DOMException).name === 'AbortError'
      // Otherwise it may have been paid all the same; the next start finds out.
      if (isCancelled) startedPurchases.remove(productId)
      purchase = { status: isCancelled ? 'canceled' : 'error', productId, isUnfinished: false }
    }
    this.activePurchase = undefined
    for (const listener of this.listeners) listener([purchase])
  }
}

/** The account ids of what is being bought, by product. */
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
