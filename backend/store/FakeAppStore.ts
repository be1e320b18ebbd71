import { randomBytes } from 'node:crypto'
import { planByProductId } from '../membership/plans'
import type { Collection, Store } from '../Store'

export interface Purchase {
  token: string
  orderId: string
  productId: string
  /** Id of the order in Zorvi's back end, which the app passed to the store. */
  accountId: string
  /** Id of the checkout. */
  flow: string
  boughtAt: number
  /** Time of the payment. In the future while a slow card is pending. */
  decidedAt: number
  /** Later than `boughtAt` for a plan that starts when the previous one ends. */
  startsAt: number
  /** Start of the first month, and the order that began it. An upgrade keeps both. */
  monthsFrom: number
  firstOrderId: string
  /** Undefined while the subscription renews automatically. */
  endsAt?: number
  /** Token of the purchase that replaces this one. */
  replacedBy?: string
  isAcknowledged: boolean
}

/** An open purchase sheet. */
export interface Checkout {
  buyerId: string
  productId: string
  accountId: string
  replacedToken?: string | undefined
  isDeferred: boolean
  language: string
  isDeclined?: boolean
}

const maxCheckouts = 1000

export type TestCard = 'approves' | 'declines' | 'slow'

/** Fake app store with simulated payments. */
export class FakeAppStore {
  private readonly purchasesByBuyer: Collection<Purchase[]>
  /** Limited, because most checkouts are abandoned. */
  private readonly checkouts = new Map<string, Checkout>()

  constructor(
    store: Store,
    private readonly settings: { skipsDelays: boolean },
  ) {
    this.purchasesByBuyer = store.collection('purchases')
  }

  startCheckout(checkout: Checkout): string {
    const id = randomBytes(18).toString('base64url')
    this.checkouts.set(id, checkout)
    if (this.checkouts.size > maxCheckouts) this.checkouts.delete(this.checkouts.keys().next().value!)
    return id
  }

  checkoutById(id: string): Checkout | undefined {
    return this.checkouts.get(id)
  }

  /**
   * Returns undefined if the card was declined or the checkout is unknown. Idempotent, because the user may retry after
   * a lost response.
   */
  pay(id: string, card: TestCard): Purchase | undefined {
    const checkout = this.checkouts.get(id)
    if (!checkout) return undefined
    const { buyerId, productId, accountId, replacedToken, isDeferred } = checkout
    const existingPurchase = this.purchasesOf(buyerId).find((purchase) => purchase.flow === id)
    if (existingPurchase) return existingPurchase
    checkout.isDeclined = card === 'declines'
    if (checkout.isDeclined) return undefined

    const now = Date.now()
    const slowCardDelay = this.settings.skipsDelays ? 2000 : 60_000
    const decidedAt = card === 'slow' ? now + slowCardDelay : now
    const replaced = this.purchasesOf(buyerId).find(({ token }) => token === replacedToken)
    const startsAt = replaced && isDeferred ? paidUntil(replaced, now) : decidedAt
    // An upgrade continues the months of the old plan, unless that one hasn't started yet.
    const upgraded = replaced && !isDeferred && replaced.startsAt <= startsAt ? replaced : undefined
    const orderId = `ST.${randomBytes(6).toString('hex').toUpperCase()}`
    const purchase: Purchase = {
      token: randomBytes(24).toString('base64url'),
      orderId,
      productId,
      accountId,
      flow: id,
      boughtAt: now,
      decidedAt,
      startsAt,
      monthsFrom: upgraded?.monthsFrom ?? startsAt,
      firstOrderId: upgraded?.firstOrderId ?? orderId,
      isAcknowledged: false,
    }
    const otherPurchases = this.purchasesOf(buyerId).map((existing) =>
      existing === replaced ? { ...existing, endsAt: startsAt, replacedBy: purchase.token } : existing,
    )
    this.purchasesByBuyer.put(buyerId, [...otherPurchases, purchase])
    // Close the buyer's other sheets, because their terms depend on the purchases at that time.
    for (const [otherId, { buyerId: otherBuyerId }] of this.checkouts) {
      if (otherBuyerId === buyerId && otherId !== id) this.checkouts.delete(otherId)
    }
    return purchase
  }

  purchasesOf(buyerId: string): Purchase[] {
    return this.purchasesByBuyer.get(buyerId) ?? []
  }

  /** Active, future and pending purchases. */
  currentPurchases(buyerId: string): Purchase[] {
    return this.purchasesOf(buyerId).filter(({ endsAt = Number.POSITIVE_INFINITY }) => endsAt > Date.now())
  }

  byToken(token: string): Purchase | undefined {
    return this.purchasesByBuyer
      .all()
      .flat()
      .find((purchase) => purchase.token === token)
  }

  acknowledge(buyerId: string, token: string): void {
    this.updatePurchase(buyerId, token, { isAcknowledged: true })
  }

  /** The subscription ends when the paid period does. */
  cancel(buyerId: string, token: string): void {
    const purchase = this.purchasesOf(buyerId).find((purchase) => purchase.token === token)
    if (purchase) this.updatePurchase(buyerId, token, { endsAt: paidUntil(purchase) })
  }

  /** For testing renewals: moves all of the buyer's purchases a month into the past. */
  skipMonth(buyerId: string): void {
    const oneMonthEarlier = (time: number) => addMonths(time, -1)
    const shiftedPurchases = this.purchasesOf(buyerId).map((purchase) => ({
      ...purchase,
      boughtAt: oneMonthEarlier(purchase.boughtAt),
      decidedAt: oneMonthEarlier(purchase.decidedAt),
      startsAt: oneMonthEarlier(purchase.startsAt),
      monthsFrom: oneMonthEarlier(purchase.monthsFrom),
      ...(purchase.endsAt && { endsAt: oneMonthEarlier(purchase.endsAt) }),
    }))
    this.purchasesByBuyer.put(buyerId, shiftedPurchases)
  }

  private updatePurchase(buyerId: string, token: string, values: Partial<Purchase>): void {
    this.purchasesByBuyer.put(
      buyerId,
      this.purchasesOf(buyerId).map((purchase) =>
        purchase.token === token ? { ...purchase, ...values } : purchase,
      ),
    )
  }
}

/** End of the current billing period. */
export function paidUntil({ productId, startsAt, endsAt }: Purchase, now = Date.now()): number {
  if (endsAt) return endsAt
  const months = planByProductId(productId)!.months
  let periods = 1
  while (addMonths(startsAt, periods * months) <= now) periods++
  return addMonths(startsAt, periods * months)
}

/** Returns the same day of a later month, or the last day if that month is shorter. */
export function addMonths(time: number, months: number): number {
  const date = new Date(time)
  const day = date.getUTCDate()
  date.setUTCDate(1)
  date.setUTCMonth(date.getUTCMonth() + months)
  const lastDay = new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1, 0)).getUTCDate()
  date.setUTCDate(Math.min(day, lastDay))
  return date.getTime()
}
