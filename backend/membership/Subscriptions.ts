import { randomUUID } from 'node:crypto'
import type { Collection, Store } from '../Store'
import { addMonths, type FakeAppStore, type Purchase } from '../store/FakeAppStore'
import { type Plan, planOf } from './plans'

interface UserPurchases {
  orders: string[]
  /** The purchases that this person was given a plan for. */
  tokens: string[]
}

/** What somebody may spend, and since when. */
export interface ActivePlan {
  plan: Plan
  /** Names the month that is running, for this person. */
  month: string
}

/** Three days, in milliseconds: whoever never told of a smaller plan would keep the larger one. */
const planSwitchGraceMs = 3 * 24 * 3600 * 1000

/** Who has which plan: orders, and purchases that the store has confirmed. */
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

  /** False for a purchase that the store doesn't know, that isn't paid, or that somebody else has a plan for. */
  activatePurchase(userId: string, token: string): boolean {
    const purchase = this.appStore.byToken(token)
    if (!purchase || purchase.decidedAt > Date.now()) return false
    const { orders, tokens } = this.purchasesOf(userId)
    if (tokens.includes(token)) return true
    const others = this.purchasesByUser.entries().filter(([id]) => id !== userId)
    const isTaken = others.some(
      ([, other]) => other.tokens.includes(token) || other.orders.includes(purchase.accountId),
    )
    if (isTaken) return false
    this.purchasesByUser.put(userId, { orders, tokens: [...tokens, token] })
    return true
  }

  /** The purchase that counts now: of several the highest plan, and of those the latest. */
  activePurchase(userId: string): Purchase | undefined {
    const now = Date.now()
    const { tokens } = this.purchasesOf(userId)
    return this.activatedPurchases(userId)
      .filter(({ startsAt, endsAt = Number.POSITIVE_INFINITY, replacedBy = '' }) => {
        // Nobody is left without a plan between paying for the next one and the app's telling of it.
        const isSucceeded = !replacedBy || tokens.includes(replacedBy)
        return startsAt <= now && now < endsAt + (isSucceeded ? 0 : planSwitchGraceMs)
      })
      .sort((a, b) => planOf(b.productId)!.level - planOf(a.productId)!.level || b.startsAt - a.startsAt)[0]
  }

  activePlan(userId: string): ActivePlan | undefined {
    const purchase = this.activePurchase(userId)
    if (!purchase) return undefined
    // While it waits for the next one to be told of, nothing new is paid for.
    const paidTo = Math.min(Date.now(), (purchase.endsAt ?? Number.POSITIVE_INFINITY) - 1)
    let months = 0
    while (addMonths(purchase.monthsFrom, months + 1) <= paidTo) months++
    return { plan: planOf(purchase.productId)!, month: `${purchase.firstOrderId} ${months}` }
  }

  /** True while the plan that this month belongs to hasn't ended, though another one counts now. */
  isStillRunning(userId: string, month: string): boolean {
    const counting = this.activePurchase(userId)?.firstOrderId
    return this.activatedPurchases(userId).some(
      ({ firstOrderId, endsAt = Number.POSITIVE_INFINITY }) =>
        month.startsWith(firstOrderId) && firstOrderId !== counting && endsAt > Date.now(),
    )
  }

  private activatedPurchases(userId: string): Purchase[] {
    return this.purchasesOf(userId).tokens.flatMap((token) => this.appStore.byToken(token) ?? [])
  }

  private purchasesOf(userId: string): UserPurchases {
    return this.purchasesByUser.get(userId) ?? { orders: [], tokens: [] }
  }
}
