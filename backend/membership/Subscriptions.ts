import { randomUUID } from 'node:crypto'
import type { Collection, Store } from '../Store'
import { type AppStore, monthsLater, type Purchase } from '../store/AppStore'
import { type Plan, planOf } from './plans'

interface Membership {
  orders: string[]
  /** The purchases that this person was given a plan for. */
  tokens: string[]
}

/** What somebody may spend, and since when. */
export interface Allowance {
  plan: Plan
  /** Names the month that is running, for this person. */
  month: string
}

/** Three days, in milliseconds: whoever never told of a smaller plan would keep the larger one. */
const patience = 3 * 24 * 3600 * 1000

/** Who has which plan: orders, and purchases that the store has confirmed. */
export class Subscriptions {
  private readonly memberships: Collection<Membership>

  constructor(
    store: Store,
    private readonly appStore: AppStore,
  ) {
    this.memberships = store.collection('memberships')
  }

  order(userId: string): string {
    const id = randomUUID()
    const { orders, tokens } = this.of(userId)
    this.memberships.put(userId, { orders: [...orders, id].slice(-50), tokens })
    return id
  }

  /** False for a purchase that the store doesn't know, that isn't paid, or that somebody else has a plan for. */
  grant(userId: string, token: string): boolean {
    const purchase = this.appStore.byToken(token)
    if (!purchase || purchase.decidedAt > Date.now()) return false
    const { orders, tokens } = this.of(userId)
    if (tokens.includes(token)) return true
    const others = this.memberships.entries().filter(([id]) => id !== userId)
    const isTaken = others.some(
      ([, other]) => other.tokens.includes(token) || other.orders.includes(purchase.accountId),
    )
    if (isTaken) return false
    this.memberships.put(userId, { orders, tokens: [...tokens, token] })
    return true
  }

  /** The purchase that counts now: of several the highest plan, and of those the latest. */
  active(userId: string): Purchase | undefined {
    const now = Date.now()
    const { tokens } = this.of(userId)
    return this.granted(userId)
      .filter(({ startsAt, endsAt = Number.POSITIVE_INFINITY, replacedBy = '' }) => {
        // Nobody is left without a plan between paying for the next one and the app's telling of it.
        const isSucceeded = !replacedBy || tokens.includes(replacedBy)
        return startsAt <= now && now < endsAt + (isSucceeded ? 0 : patience)
      })
      .sort((a, b) => planOf(b.productId)!.level - planOf(a.productId)!.level || b.startsAt - a.startsAt)[0]
  }

  allowance(userId: string): Allowance | undefined {
    const purchase = this.active(userId)
    if (!purchase) return undefined
    // While it waits for the next one to be told of, nothing new is paid for.
    const paidTo = Math.min(Date.now(), (purchase.endsAt ?? Number.POSITIVE_INFINITY) - 1)
    let months = 0
    while (monthsLater(purchase.monthsFrom, months + 1) <= paidTo) months++
    return { plan: planOf(purchase.productId)!, month: `${purchase.firstOrderId} ${months}` }
  }

  /** True while the plan that this month belongs to hasn't ended, though another one counts now. */
  goesOnBeside(userId: string, month: string): boolean {
    const counting = this.active(userId)?.firstOrderId
    return this.granted(userId).some(
      ({ firstOrderId, endsAt = Number.POSITIVE_INFINITY }) =>
        month.startsWith(firstOrderId) && firstOrderId !== counting && endsAt > Date.now(),
    )
  }

  private granted(userId: string): Purchase[] {
    return this.of(userId).tokens.flatMap((token) => this.appStore.byToken(token) ?? [])
  }

  private of(userId: string): Membership {
    return this.memberships.get(userId) ?? { orders: [], tokens: [] }
  }
}
