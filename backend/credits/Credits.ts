import { readyAccounts } from '../accounts/readyAccounts'
import { freePlan, taskPrices } from '../membership/plans'
import type { Subscriptions } from '../membership/Subscriptions'
import type { Collection, Store } from '../Store'

export interface Movement {
  conversationId: string
  /** Of the task; or what is known to the translations, with {1} for the `name`. */
  title: string
  name?: string
  /** Whose name it is, in place of the name: people change theirs, or go. */
  friendId?: string
  /** ISO, in UTC. */
  date: string
  kind: string
  /** Negative for what was spent. */
  credits: number
  /** Of what was spent: what it was taken from. */
  from?: Source
}

interface Source {
  day: string
  daily: number
  month?: string | undefined
  monthly: number
}

interface Purse {
  /** Given anew each day; what is left of them runs out with it. */
  daily: number
  day: string
  spentToday?: number
  /** The last day on which the person was told about them. */
  toldOn?: string
  /** Those of the plan, given anew each month. */
  monthly?: number
  /** The month that they are for, and how many the plan gives. */
  month?: string
  allowance?: number
  /** Of the monthly ones, those that an earlier plan has brought, which ends beside the present one. */
  earlier?: { month: string; credits: number }
  /** Those that stay. */
  permanent: number
  /** Newest first. */
  movements: Movement[]
}

interface Purpose {
  /** The `SearchType` of a task, or a game, or a film in one. */
  mode: number | 'game' | 'film'
  title: string
  conversationId: string
}

/** Why something can't be done, and what it would have cost. */
export interface Shortage {
  limit: 'credits' | 'daily'
  cost: number
}

const eachDay = 100
const atFirst = 200
/** People who try the app out shouldn't run dry at it. */
const forTrying = 5000
const mostMovements = 500
const prices: Record<Purpose['mode'], { kind: string; credits: number }> = {
  3: { kind: 'ai_slides', credits: taskPrices.slides },
  4: { kind: 'ai_design', credits: taskPrices.design },
  6: { kind: 'research', credits: taskPrices.research },
  game: { kind: 'game', credits: taskPrices.game },
  film: { kind: 'game', credits: taskPrices.gameFilm },
}

const priceOf = (mode: Purpose['mode']) => prices[mode] ?? prices[6]!

/** What everybody may still ask of the assistant. The log adds up to the balance. */
export class Credits {
  private readonly purses: Collection<Purse>

  constructor(
    store: Store,
    private readonly subscriptions: Subscriptions,
  ) {
    this.purses = store.collection('credits')
  }

  open(userId: string): Purse {
    const day = new Date().toISOString().slice(0, 10)
    const known = this.purses.get(userId)
    const today = known?.day === day ? known : atDawn(known ?? firstPurse(userId), day)
    const purse = this.withPlan(userId, today)
    if (purse !== known) this.keep(userId, purse)
    return purse
  }

  /** How many credits this day has brought, when the person hasn't heard of them yet. */
  newsOfToday(userId: string): number | undefined {
    const purse = this.open(userId)
    if (purse.toldOn === purse.day) return undefined
    this.keep(userId, { ...purse, toldOn: purse.day })
    return eachDay
  }

  /** Why this person can't have it, as things stand. */
  shortageFor(userId: string, mode: Purpose['mode']): Shortage | undefined {
    const { credits: cost } = priceOf(mode)
    const { daily, monthly = 0, permanent, spentToday = 0 } = this.open(userId)
    const { eachDay: mostToday } = this.subscriptions.allowance(userId)?.plan ?? freePlan
    if (cost > daily + monthly + permanent) return { limit: 'credits', cost }
    return spentToday + cost > mostOf(userId, mostToday) ? { limit: 'daily', cost } : undefined
  }

  /** Takes what it costs, first from what runs out first. Nothing is taken when there isn't enough. */
  spend(userId: string, { mode, title, conversationId }: Purpose): Shortage | undefined {
    const shortage = this.shortageFor(userId, mode)
    if (shortage) return shortage
    const purse = this.open(userId)
    const { kind, credits: cost } = priceOf(mode)
    const { daily, monthly = 0, permanent, spentToday = 0, day, month, earlier } = purse
    const fromDaily = Math.min(cost, daily)
    const fromMonthly = Math.min(cost - fromDaily, monthly)
    this.keep(userId, {
      ...purse,
      daily: daily - fromDaily,
      monthly: monthly - fromMonthly,
      ...(earlier && { earlier: { ...earlier, credits: Math.max(0, earlier.credits - fromMonthly) } }),
      permanent: permanent - (cost - fromDaily - fromMonthly),
      spentToday: spentToday + cost,
      movements: [
        {
          ...movement(title, kind, -cost, conversationId),
          from: { day, daily: fromDaily, month, monthly: fromMonthly },
        },
        ...purse.movements,
      ],
    })
    return undefined
  }

  /** What a task has cost that came to nothing goes where it came from. Of what has run out since, nothing is left. */
  giveBack(userId: string, conversationId: string): void {
    const purse = this.open(userId)
    const { monthly = 0, spentToday = 0 } = purse
    const [latest] = purse.movements.filter((movement) => movement.conversationId === conversationId)
    if (!latest || latest.credits >= 0) return
    const cost = -latest.credits
    const from = latest.from ?? { day: '', daily: 0, monthly: 0 }
    const isSameDay = from.day === purse.day
    const isSameMonth = from.month === purse.month || from.month === purse.earlier?.month
    this.keep(userId, {
      ...purse,
      daily: purse.daily + (isSameDay ? from.daily : 0),
      monthly: monthly + (isSameMonth ? from.monthly : 0),
      permanent: purse.permanent + cost - from.daily - from.monthly,
      spentToday: spentToday - (isSameDay ? cost : 0),
      movements: [
        ...(!isSameDay && from.daily ? [movement('Daily credits ran out', 'expiry', -from.daily)] : []),
        ...(!isSameMonth && from.monthly
          ? [movement('Monthly credits ran out', 'expiry', -from.monthly)]
          : []),
        movement(latest.title, 'deposit', cost, conversationId),
        ...purse.movements,
      ],
    })
  }

  /** Credits that stay, as for an invitation. The title may name a friend: "{1} joined". */
  give(userId: string, title: string, credits: number, friendId?: string): void {
    const purse = this.open(userId)
    this.keep(userId, {
      ...purse,
      permanent: purse.permanent + credits,
      movements: [
        { ...movement(title, 'deposit', credits), ...(friendId !== undefined && { friendId }) },
        ...purse.movements,
      ],
    })
  }

  /**
   * A new month brings its credits in place of the old ones; a larger plan adds what it gives more. Those of a plan that
   * is followed before its end stay until then.
   */
  private withPlan(userId: string, purse: Purse): Purse {
    const { monthly = 0, month, allowance = 0, movements } = purse
    const current = this.subscriptions.allowance(userId)
    if (!current && month === undefined) return purse
    const { plan, month: currentMonth } = current ?? {}
    const isSameMonth = month === currentMonth
    const earlier = this.earlierOf(userId, purse, isSameMonth)
    const added = Math.max(0, (plan?.credits ?? 0) - (isSameMonth ? allowance : 0))
    if (isSameMonth && !added && earlier === purse.earlier) return purse
    const ranOut = (isSameMonth ? (purse.earlier?.credits ?? 0) : monthly) - (earlier?.credits ?? 0)
    const { month: _, earlier: __, ...others } = purse
    return {
      ...others,
      ...(currentMonth !== undefined && { month: currentMonth }),
      ...(earlier && { earlier }),
      monthly: monthly - ranOut + added,
      allowance: isSameMonth ? allowance + added : (plan?.credits ?? 0),
      movements: [
        ...(added ? [movement('{1} plan', 'deposit', added, '', plan!.name)] : []),
        ...(ranOut ? [movement('Monthly credits ran out', 'expiry', -ranOut)] : []),
        ...movements,
      ],
    }
  }

  private earlierOf(userId: string, { monthly = 0, month, earlier }: Purse, isSameMonth: boolean) {
    const goesOn = (month: string) => this.subscriptions.goesOnBeside(userId, month)
    if (month && !isSameMonth && goesOn(month)) return { month, credits: monthly }
    return earlier && goesOn(earlier.month) ? earlier : undefined
  }

  /** The oldest movements become one, so that the sum stays right. */
  private keep(userId: string, purse: Purse): void {
    const { movements } = purse
    const [listed, older] = [movements.slice(0, mostMovements), movements.slice(mostMovements - 1)]
    if (older.length > 1) {
      const sum = older.reduce((sum, { credits }) => sum + credits, 0)
      listed[mostMovements - 1] = { ...movement('Earlier', 'deposit', sum), date: older[0]!.date }
    }
    this.purses.put(userId, { ...purse, movements: listed })
  }
}

const isTrial = (userId: string) => readyAccounts.some(({ id }) => id === userId)
const mostOf = (userId: string, most: number) => (isTrial(userId) ? Number.POSITIVE_INFINITY : most)

function firstPurse(userId: string): Purse {
  const permanent = isTrial(userId) ? forTrying : atFirst
  return { daily: 0, day: '', permanent, movements: [movement('Welcome', 'deposit', permanent)] }
}

const atDawn = ({ daily, movements, ...purse }: Purse, day: string): Purse => ({
  ...purse,
  daily: eachDay,
  day,
  spentToday: 0,
  movements: [
    movement('Daily credits', 'deposit', eachDay),
    ...(daily ? [movement('Daily credits ran out', 'expiry', -daily)] : []),
    ...movements,
  ],
})

const movement = (
  title: string,
  kind: string,
  credits: number,
  conversationId = '',
  name?: string,
): Movement => ({
  conversationId,
  title,
  ...(name !== undefined && { name }),
  date: new Date().toISOString(),
  kind,
  credits,
})
