/** Price of one billing period. */
export interface PricingPhase {
  /** ISO 8601 duration, such as "P1M". */
  billingPeriod: string
  formattedPrice: string
  /** In millionths of the currency unit. 0 is free. */
  priceMicros: number
}

export interface StoreProduct {
  id: string
  /** Price of the first phase, formatted for the buyer. */
  price: string
  rawPrice: number
  /** ISO 4217. */
  currencyCode: string
  title: string
  description: string
  /** Phases of each subscription offer, in order. The last one renews. Missing if this isn't a subscription. */
  offers?: PricingPhase[][]
}

/** Proof of purchase. The token is a credential: send it to the back end only, and never log it. */
export interface Receipt {
  purchaseToken: string
  productId: string
  orderId?: string
  /** As passed to `buy`. */
  accountId?: string
}

export interface StorePurchase {
  status: 'pending' | 'purchased' | 'error' | 'restored' | 'canceled'
  productId: string
  /** Missing if nothing was bought. */
  receipt?: Receipt
  /** The purchase still has to be acknowledged with `complete`. Otherwise the store refunds it after a while. */
  isUnfinished: boolean
}

export interface OwnedPurchase extends StorePurchase {
  receipt: Receipt
  /** False if the subscription was canceled or replaced. */
  isAutoRenewing: boolean
}

/** The subscription that a new one replaces. */
export interface Replacement {
  purchase: OwnedPurchase
  /** Switch at the end of the paid period, or immediately for the price difference. */
  mode: 'DEFERRED' | 'CHARGE_PRORATED_PRICE'
}

/** The phone's app store, which sells subscriptions. Errors have a message for the user. */
export interface AppStore {
  /** Two-letter country code of the buyer's account. Empty if the store doesn't reveal it. */
  countryCode(): Promise<string>
  /** Leaves out products that the store doesn't sell. */
  products(ids: readonly string[]): Promise<StoreProduct[]>
  /** Resolves when the purchase sheet is open. `onPurchasesChanged` reports the outcome, even a failure. */
  buy(product: StoreProduct, accountId: string, replacement?: Replacement): Promise<void>
  complete(purchase: StorePurchase): Promise<void>
  ownedPurchases(): Promise<OwnedPurchase[]>
  /** Also reports earlier purchases that were never completed, for example because the app was killed. */
  onPurchasesChanged(onPurchases: (purchases: StorePurchase[]) => void): () => void
}
