import { demoAccounts } from '../accounts/demoAccounts'
import { freePlan, taskPrices } from '../membership/plans'
import type { Subscriptions } from '../membership/Subscriptions'
import type { Collection, Store } from '../Store'

export interface CreditTransaction {
  conversationId: string
  /** Of the task; or what is known to the translations, with {1} for the `name`. */
  title: string
  name?: string | undefined
  /** Whose name it is, in place of the name: people change theirs, or go. */
  friendId?: string | undefined
  /** ISO, in UTC. */
  date: string
  kind: string
  /** Negative for what was spent. */
  credits: number
  /** Of what was spent and not given back: what it was taken from. */
  from?: CreditPool[] | undefined
}

/** Credits that run out together. */
interface CreditPool {
  kind: 'daily' | 'monthly' | 'permanent'
  /** The day or the plan's month with which they run out; empty for those that stay. */
  until: string
  credits: number
  /** How many it has been given so far: a larger plan adds the rest. */
  given?: number
}

interface CreditAccount {
  pots: CreditPool[]
  /** The last day of whose credits the person was told. */
  toldOn?: string
  /** Newest first. */
  movements: CreditTransaction[]
}

interface Expense {
  /** The `SearchType` of a task, or a game, or a film in one. */
  mode: number | 'game' | 'film'
  title: string
  conversationId: string
}

/** Why something can't be done, and what it would have cost. */
export interface CreditShortage {
  limit: 'credits' | 'daily'
  cost: number
}

const dailyCredits = 100
const welcomeCredits = 200
/** People who try the app out shouldn't run dry at it. */
const demoCredits = 5000
const maxTransactions = 500
/** What runs out first is spent first. */
const spendingOrder: CreditPool['kind'][] = ['daily', 'monthly', 'permanent']
const prices: Record<Expense['mode'], { kind: string; credits: number }> = {
  3: { kind: 'ai_slides', credits: taskPrices.slides },
  4: { kind: 'ai_design', credits: taskPrices.design },
  6: { kind: 'research', credits: taskPrices.research },
  game: { kind: 'game', credits: taskPrices.game },
  film: { kind: 'game', credits: taskPrices.gameVideo },
}

const priceOf = (mode: Expense['mode']) => prices[mode] ?? prices[6]!

/** What everybody may still ask of the assistant. The log adds up to the balance. */
export class Credits {
  private readonly creditAccounts: Collection<CreditAccount>

  constructor(
    store: Store,
    private readonly subscriptions: Subscriptions,
  ) {
    this.creditAccounts = store.collection('credits')
  }

  /** As it is now: what has run out is gone, and what the day and the plan bring is there. */
  accountOf(userId: string): CreditAccount {
    const known = this.creditAccounts.get(userId)
    const { plan, month } = this.subscriptions.activePlan(userId) ?? { plan: freePlan, month: 'free' }
    const atFirst = isDemoAccount(userId) ? demoCredits : welcomeCredits
    const due: [CreditPool, string, string?][] = [
      [{ kind: 'permanent', until: '', credits: atFirst }, 'Welcome'],
      [{ kind: 'daily', until: today(), credits: dailyCredits }, 'Daily credits'],
      [{ kind: 'monthly', until: month, credits: plan.monthlyCredits }, '{1} plan', plan.name],
    ]
    const lasts = ({ until }: CreditPool) =>
      due.some(([pot]) => pot.until === until) || this.subscriptions.isStillRunning(userId, until)

    // Those of earlier versions have no pots, and begin anew.
    let purse: CreditAccount = known?.pots ? known : { pots: [], movements: [] }
    for (const pot of purse.pots.filter((pot) => !lasts(pot))) {
      const title = pot.kind === 'daily' ? 'Daily credits ran out' : 'Monthly credits ran out'
      if (pot.credits) purse = withTransaction(purse, [negated(pot)], { title, kind: 'expiry' })
      purse = { ...purse, pots: purse.pots.filter(({ until }) => until !== pot.until) }
    }
    for (const [pot, title, name] of due) {
      const { given = 0 } = purse.pots.find(({ until }) => until === pot.until) ?? {}
      const more = { ...pot, credits: pot.credits - given, given: pot.credits }
      if (more.credits > 0) purse = withTransaction(purse, [more], { title, name, kind: 'deposit' })
    }
    if (purse !== known) this.saveAccount(userId, purse)
    return purse
  }

  balance(userId: string): Record<CreditPool['kind'], number> {
    const { pots } = this.accountOf(userId)
    const of = (kind: CreditPool['kind']) => sumOf(pots.filter((pot) => pot.kind === kind))
    return { daily: of('daily'), monthly: of('monthly'), permanent: of('permanent') }
  }

  /** How many credits this day has brought, when the person hasn't heard of them yet. */
  announceDailyCredits(userId: string): number | undefined {
    const purse = this.accountOf(userId)
    if (purse.toldOn === today()) return undefined
    this.saveAccount(userId, { ...purse, toldOn: today() })
    return dailyCredits
  }

  /** Why this person can't have it, as things stand. */
  shortageFor(userId: string, mode: Expense['mode']): CreditShortage | undefined {
    const { credits: cost } = priceOf(mode)
    const { pots, movements } = this.accountOf(userId)
    const { dailyLimit: mostToday } = this.subscriptions.activePlan(userId)?.plan ?? freePlan
    if (cost > sumOf(pots)) return { limit: 'credits', cost }
    const spentToday = -sumOf(movements.filter(({ date, from }) => from && date.startsWith(today())))
    return spentToday + cost > dailyLimitFor(userId, mostToday) ? { limit: 'daily', cost } : undefined
  }

  /** Takes what it costs, first from what runs out first. Nothing is taken when there isn't enough. */
  spend(userId: string, { mode, title, conversationId }: Expense): CreditShortage | undefined {
    const shortage = this.shortageFor(userId, mode)
    if (shortage) return shortage
    const purse = this.accountOf(userId)
    const { kind, credits: cost } = priceOf(mode)
    let owed = cost
    const pots = [...purse.pots].sort(
      (one, other) => spendingOrder.indexOf(one.kind) - spendingOrder.indexOf(other.kind),
    )
    const from = pots.flatMap(({ kind, until, credits }) => {
      const taken = Math.min(owed, credits)
      owed -= taken
      return taken ? [{ kind, until, credits: taken }] : []
    })
    this.saveAccount(userId, withTransaction(purse, from.map(negated), { title, kind, conversationId, from }))
    return undefined
  }

  /** What a task has cost that came to nothing goes where it came from, and runs out with it. */
  refund(userId: string, conversationId: string): void {
    const purse = this.accountOf(userId)
    const spent = purse.movements.find(
      (movement) => movement.conversationId === conversationId && movement.from,
    )
    if (!spent) return
    const movements = purse.movements.map((each) => (each === spent ? { ...each, from: undefined } : each))
    const { title, from } = spent
    this.saveAccount(
      userId,
      withTransaction({ ...purse, movements }, from!, { title, kind: 'deposit', conversationId }),
    )
  }

  /** Credits that stay, as for an invitation. The title may name a friend: "{1} joined". */
  deposit(userId: string, title: string, credits: number, friendId?: string): void {
    const pot: CreditPool = { kind: 'permanent', until: '', credits }
    this.saveAccount(
      userId,
      withTransaction(this.accountOf(userId), [pot], { title, friendId, kind: 'deposit' }),
    )
  }

  /** The oldest movements become one, so that the sum stays right. */
  private saveAccount(userId: string, purse: CreditAccount): void {
    const { movements } = purse
    const [listed, older] = [movements.slice(0, maxTransactions), movements.slice(maxTransactions - 1)]
    if (older.length > 1) {
      const earlier = { title: 'Earlier', kind: 'deposit', conversationId: '' }
      listed[maxTransactions - 1] = { ...earlier, credits: sumOf(older), date: older[0]!.date }
    }
    this.creditAccounts.put(userId, { ...purse, movements: listed })
  }
}

const isDemoAccount = (userId: string) => demoAccounts.some(({ id }) => id === userId)
const dailyLimitFor = (userId: string, most: number) =>
  isDemoAccount(userId) ? Number.POSITIVE_INFINITY : most
const today = () => new Date().toISOString().slice(0, 10)
const sumOf = (amounts: { credits: number }[]) => amounts.reduce((sum, { credits }) => sum + credits, 0)
const negated = (pot: CreditPool): CreditPool => ({ ...pot, credits: -pot.credits })

type TransactionDetails = Pick<CreditTransaction, 'title' | 'kind'> & Partial<CreditTransaction>

/** Changes what is in the pots, and writes it down: the log adds up to the balance. */
function withTransaction(
  purse: CreditAccount,
  changes: CreditPool[],
  noted: TransactionDetails,
): CreditAccount {
  const pots = new Map(purse.pots.map((pot) => [pot.until, pot]))
  for (const change of changes) {
    const pot = pots.get(change.until)
    pots.set(change.until, { ...pot, ...change, credits: (pot?.credits ?? 0) + change.credits })
  }
  const movement = { conversationId: '', ...noted, date: new Date().toISOString(), credits: sumOf(changes) }
  return { ...purse, pots: [...pots.values()], movements: [movement, ...purse.movements] }
}
