import { randomBytes } from 'node:crypto'
import { planOf } from '../membership/plans'
import type { Collection, Store } from '../Store'

export interface Purchase {
  token: string
  orderId: string
  productId: string
  /** What the app gave along: the number of an order with the product's own back end. */
  accountId: string
  /** The purchase sheet that it comes from. */
  flow: string
  boughtAt: number
  /** When the card lets the money go. */
  decidedAt: number
  /** When what is paid for begins; later than it was bought where it follows upon another. */
  startsAt: number
  /** The day from which months are counted, and the order that began it; an upgrade keeps both. */
  monthsFrom: number
  firstOrderId: string
  /** Missing while it renews itself. */
  endsAt?: number
  /** The token of what comes in its place. */
  replacedBy?: string
  isAcknowledged: boolean
}

/** What the purchase sheet is open for. */
export interface Checkout {
  buyerId: string
  productId: string
  accountId: string
  replacedToken?: string | undefined
  isDeferred: boolean
  /** In which the sheet speaks. */
  language: string
  isDeclined?: boolean
}

const maxCheckouts = 1000

export type TestCard = 'approves' | 'declines' | 'slow'

/** The store's own books, which the product's back end may ask. Nobody pays anything here. */
export class FakeAppStore {
  private readonly purchasesByBuyer: Collection<Purchase[]>
  /** Most of them end without a word. */
  private readonly checkouts = new Map<string, Checkout>()

  constructor(
    store: Store,
    private readonly settings: { skipsDelays: boolean },
  ) {
    this.purchasesByBuyer = store.collection('purchases')
  }

  startCheckout(flow: Checkout): string {
    const id = randomBytes(18).toString('base64url')
    this.checkouts.set(id, flow)
    if (this.checkouts.size > maxCheckouts) this.checkouts.delete(this.checkouts.keys().next().value!)
    return id
  }

  checkout(id: string): Checkout | undefined {
    return this.checkouts.get(id)
  }

  /** Paying twice in one sheet, as after a lost answer, is paying once. */
  pay(id: string, card: TestCard): Purchase | undefined {
    const flow = this.checkouts.get(id)
    if (!flow) return undefined
    const { buyerId, productId, accountId, replacedToken, isDeferred } = flow
    const paid = this.purchasesOf(buyerId).find((purchase) => purchase.flow === id)
    if (paid) return paid
    flow.isDeclined = card === 'declines'
    if (flow.isDeclined) return undefined

    const now = Date.now()
    const decidedAt = card === 'slow' ? now + (this.settings.skipsDelays ? 2000 : 60_000) : now
    const old = this.purchasesOf(buyerId).find(({ token }) => token === replacedToken)
    const startsAt = old && isDeferred ? paidUntil(old, now) : decidedAt
    // What hasn't begun has no months yet.
    const begun = old && !isDeferred && old.startsAt <= startsAt ? old : undefined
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
      monthsFrom: begun?.monthsFrom ?? startsAt,
      firstOrderId: begun?.firstOrderId ?? orderId,
      isAcknowledged: false,
    }
    const others = this.purchasesOf(buyerId).map((other) =>
      other === old ? { ...other, endsAt: startsAt, replacedBy: purchase.token } : other,
    )
    this.purchasesByBuyer.put(buyerId, [...others, purchase])
    // Other sheets were opened for what was owned then.
    for (const [other, { buyerId: person }] of this.checkouts) {
      if (person === buyerId && other !== id) this.checkouts.delete(other)
    }
    return purchase
  }

  purchasesOf(buyerId: string): Purchase[] {
    return this.purchasesByBuyer.get(buyerId) ?? []
  }

  /** What somebody has, will have or waits for; what has ended is forgotten. */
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

  /** It runs on to the end of what is paid for. */
  cancel(buyerId: string, token: string): void {
    const purchase = this.purchasesOf(buyerId).find((each) => each.token === token)
    if (purchase) this.updatePurchase(buyerId, token, { endsAt: paidUntil(purchase) })
  }

  /** For trying renewals out: what was bought today was bought a month ago. */
  skipMonth(buyerId: string): void {
    const earlier = (time: number) => addMonths(time, -1)
    const aged = this.purchasesOf(buyerId).map((purchase) => ({
      ...purchase,
      boughtAt: earlier(purchase.boughtAt),
      decidedAt: earlier(purchase.decidedAt),
      startsAt: earlier(purchase.startsAt),
      monthsFrom: earlier(purchase.monthsFrom),
      ...(purchase.endsAt && { endsAt: earlier(purchase.endsAt) }),
    }))
    this.purchasesByBuyer.put(buyerId, aged)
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

/** The end of the period that is running: each begins with a payment. */
export function paidUntil({ productId, startsAt, endsAt }: Purchase, now = Date.now()): number {
  if (endsAt) return endsAt
  const months = planOf(productId)!.months
  let periods = 1
  while (addMonths(startsAt, periods * months) <= now) periods++
  return addMonths(startsAt, periods * months)
}

/** The same day of a later month, or its last one. */
export function addMonths(time: number, months: number): number {
  const date = new Date(time)
  const day = date.getUTCDate()
  date.setUTCDate(1)
  date.setUTCMonth(date.getUTCMonth() + months)
  const lastDay = new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1, 0)).getUTCDate()
  date.setUTCDate(Math.min(day, lastDay))
  return date.getTime()
}
