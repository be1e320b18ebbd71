/** What is paid for one billing period. */
export interface PricingPhase {
  /** ISO 8601, as in "P1M". */
  billingPeriod: string
  formattedPrice: string
  /** In millionths of the currency's unit; 0 is free. */
  priceMicros: number
}

export interface StoreProduct {
  id: string
  /** What is paid first, in the form of the buyer's country. */
  price: string
  rawPrice: number
  /** ISO 4217. */
  currencyCode: string
  title: string
  description: string
  /** Each way to subscribe, with its phases in order: the last one goes on. Missing for what isn't a subscription. */
  offers?: PricingPhase[][]
}

/** What proves a purchase. The token is as good as the purchase: it goes to the back end, and into no log. */
export interface Receipt {
  purchaseToken: string
  productId: string
  orderId?: string
  /** What `buy` was given. */
  accountId?: string
}

export interface StorePurchase {
  status: 'pending' | 'purchased' | 'error' | 'restored' | 'canceled'
  productId: string
  /** Missing where nothing was bought. */
  receipt?: Receipt
  /** The store wants to hear that it has arrived. Unless it does, it gives the money back after a while. */
  isUnfinished: boolean
}

export interface OwnedPurchase extends StorePurchase {
  receipt: Receipt
  /** False for one that was cancelled, or that another has replaced. */
  isAutoRenewing: boolean
}

/** A subscription that ends when the new one begins. */
export interface Replacement {
  purchase: OwnedPurchase
  /** At the end of what is paid for; or at once, for the difference in price. */
  mode: 'DEFERRED' | 'CHARGE_PRORATED_PRICE'
}

/** The phone's own store, where subscriptions are paid. What it can't do now, it rejects with words for the person. */
export interface AppStore {
  /** Where the buyer's account is at home, in two letters; empty when the store doesn't say. */
  countryCode(): Promise<string>
  /** Those of them that it sells. */
  products(ids: readonly string[]): Promise<StoreProduct[]>
  /** Resolves when its purchase sheet is open. How it ends is told to who listens, whatever the end. */
  buy(product: StoreProduct, accountId: string, replacement?: Replacement): Promise<void>
  complete(purchase: StorePurchase): Promise<void>
  ownedPurchases(): Promise<OwnedPurchase[]>
  /** From now on; and what was paid before and never completed, as when the app was killed in between. */
  onPurchasesChanged(onPurchases: (purchases: StorePurchase[]) => void): () => void
}
