import { randomUUID } from 'node:crypto'
import type { Collection, Store } from '../Store'
import { addMonths, type FakeAppStore, type Purchase } from '../store/FakeAppStore'
import { type Plan, planByProductId } from './plans'

interface UserPurchases {
  orders: string[]
  /** Purchases that activated a plan for this user. */
  tokens: string[]
}

export interface ActivePlan {
  plan: Plan
  /** Identifies the current month of this subscription. */
  month: string
}

/**
 * How long a replaced plan stays active until the app reports the next purchase. Limited, because an app that never
 * reports a downgrade would keep the larger plan.
 */
const planSwitchGraceMs = 3 * 24 * 3600 * 1000

/** Users' orders and the store purchases that activated their plans. */
export class Subscriptions {
  private readonly purchasesByUser: Collection<UserPurchases>

  constructor(
    store: Store,
    private readonly appStore: FakeAppStore,
  ) {
    this.purchasesByUser = store.collection('memberships')
  }

  createOrder(userId: string): string {
    const id = randomUUID()
    const { orders, tokens } = this.purchasesOf(userId)
    this.purchasesByUser.put(userId, { orders: [...orders, id].slice(-50), tokens })
    return id
  }

  /** Returns false if the purchase is unknown or not paid yet, or if another user has ordered or activated it. */
  activatePurchase(userId: string, token: string): boolean {
    const purchase = this.appStore.byToken(token)
    if (!purchase || purchase.decidedAt > Date.now()) return false
    const { orders, tokens } = this.purchasesOf(userId)
    if (tokens.includes(token)) return true
    const otherUsers = this.purchasesByUser.entries().filter(([id]) => id !== userId)
    const isTaken = otherUsers.some(
      ([, otherPurchases]) =>
        otherPurchases.tokens.includes(token) || otherPurchases.orders.includes(purchase.accountId),
    )
    if (isTaken) return false
    this.purchasesByUser.put(userId, { orders, tokens: [...tokens, token] })
    return true
  }

  /** The active purchase with the highest plan. If there are several, the latest one. */
  activePurchase(userId: string): Purchase | undefined {
    const now = Date.now()
    const { tokens } = this.purchasesOf(userId)
    return this.activatedPurchases(userId)
      .filter(({ startsAt, endsAt = Number.POSITIVE_INFINITY, replacedBy }) => {
        // Keep the old plan until the app reports the next purchase, so that the user isn't without one.
        const isNextPurchaseMissing = replacedBy !== undefined && !tokens.includes(replacedBy)
        const gracePeriodMs = isNextPurchaseMissing ? planSwitchGraceMs : 0
        return startsAt <= now && now < endsAt + gracePeriodMs
      })
      .sort(
        (a, b) =>
          planByProductId(b.productId)!.level - planByProductId(a.productId)!.level ||
          b.startsAt - a.startsAt,
      )[0]
  }

  activePlan(userId: string): ActivePlan | undefined {
    const purchase = this.activePurchase(userId)
    if (!purchase) return undefined
    // The time until the next purchase is reported isn't paid for, so no new month starts.
    const lastPaidTime = Math.min(Date.now(), (purchase.endsAt ?? Number.POSITIVE_INFINITY) - 1)
    let months = 0
    while (addMonths(purchase.monthsFrom, months + 1) <= lastPaidTime) months++
    return { plan: planByProductId(purchase.productId)!, month: `${purchase.firstOrderId} ${months}` }
  }

  /**
   * Whether this month (see `ActivePlan.month`) belongs to a subscription that is still running, although another one
   * is the active plan.
   */
  isMonthOfRunningPlan(userId: string, month: string): boolean {
    const activeOrderId = this.activePurchase(userId)?.firstOrderId
    return this.activatedPurchases(userId).some(
      ({ firstOrderId, endsAt = Number.POSITIVE_INFINITY }) =>
        month.startsWith(firstOrderId) && firstOrderId !== activeOrderId && endsAt > Date.now(),
    )
  }

  private activatedPurchases(userId: string): Purchase[] {
    return this.purchasesOf(userId).tokens.flatMap((token) => this.appStore.byToken(token) ?? [])
  }

  private purchasesOf(userId: string): UserPurchases {
    return this.purchasesByUser.get(userId) ?? { orders: [], tokens: [] }
  }
}
