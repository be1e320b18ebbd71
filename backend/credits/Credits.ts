import { SearchType } from '../../src/model/product/SearchType'
import { demoAccounts } from '../accounts/demoAccounts'
import { creditsPerTask, freePlan } from '../membership/plans'
import type { Subscriptions } from '../membership/Subscriptions'
import type { Collection, Store } from '../Store'

export interface CreditTransaction {
  conversationId: string
  /** Title of the task, or an English text to translate, in which {1} stands for `name`. */
  title: string
  name?: string | undefined
  /** Used instead of `name` for friends, who can change their name or delete their account. */
  friendId?: string | undefined
  /** ISO date in UTC. */
  date: string
  kind: string
  /** Negative for expenses. */
  credits: number
  /** The pools that paid for it, unless it was refunded. */
  from?: CreditPool[] | undefined
}

/** Credits that expire together. */
interface CreditPool {
  kind: 'daily' | 'monthly' | 'permanent'
  /** Day, or month of the plan, at whose end they expire. Empty if they never do. */
  until: string
  credits: number
  /** Total of all deposits into this pool, so that an upgrade only adds the difference. */
  given?: number
}

interface CreditAccount {
  pots: CreditPool[]
  /** Day on which the user last heard about new daily credits. */
  toldOn?: string
  /** Newest first. */
  movements: CreditTransaction[]
}

interface Expense {
  /** The `SearchType` of a task, or a game, or a video in a game. */
  mode: number | 'game' | 'film'
  title: string
  conversationId: string
}

/** Which limit the user has reached, and what the task would have cost. */
export interface CreditShortage {
  limit: 'credits' | 'daily'
  cost: number
}

const dailyCredits = 100
const welcomeCredits = 200
/** Plenty, so that nobody runs out while trying the app. */
const demoCredits = 5000
const maxTransactions = 500
/** Credits that expire first are spent first. */
const spendingOrder: CreditPool['kind'][] = ['daily', 'monthly', 'permanent']
const prices: Record<Expense['mode'], { kind: string; credits: number }> = {
  [SearchType.aiSlides]: { kind: 'ai_slides', credits: creditsPerTask.slides },
  [SearchType.aiDesign]: { kind: 'ai_design', credits: creditsPerTask.design },
  [SearchType.research]: { kind: 'research', credits: creditsPerTask.research },
  game: { kind: 'game', credits: creditsPerTask.game },
  film: { kind: 'game', credits: creditsPerTask.gameVideo },
}

const priceOf = (mode: Expense['mode']) => prices[mode] ?? prices[SearchType.research]!

/** Each user's credits. The transactions always add up to the balance. */
export class Credits {
  private readonly creditAccounts: Collection<CreditAccount>

  constructor(
    store: Store,
    private readonly subscriptions: Subscriptions,
  ) {
    this.creditAccounts = store.collection('credits')
  }

  /** Returns the user's credits, after removing expired ones and adding those of the current day and month. */
  refreshAccount(userId: string): CreditAccount {
    const savedAccount = this.creditAccounts.get(userId)
    const { plan, month } = this.subscriptions.activePlan(userId) ?? { plan: freePlan, month: 'free' }
    const initialCredits = isDemoAccount(userId) ? demoCredits : welcomeCredits
    // Each with the title of its deposit, and a name to insert there.
    const currentPools: [CreditPool, string, string?][] = [
      [{ kind: 'permanent', until: '', credits: initialCredits }, 'Welcome'],
      [{ kind: 'daily', until: today(), credits: dailyCredits }, 'Daily credits'],
      [{ kind: 'monthly', until: month, credits: plan.monthlyCredits }, '{1} plan', plan.name],
    ]
    const isCurrent = ({ until }: CreditPool) =>
      currentPools.some(([pool]) => pool.until === until) ||
      this.subscriptions.isMonthOfRunningPlan(userId, until)

    // Accounts from earlier versions have no pools, so they start over.
    let account: CreditAccount = savedAccount?.pots ? savedAccount : { pots: [], movements: [] }
    for (const pool of account.pots.filter((pool) => !isCurrent(pool))) {
      const title = pool.kind === 'daily' ? 'Daily credits ran out' : 'Monthly credits ran out'
      if (pool.credits) account = withTransaction(account, [negated(pool)], { title, kind: 'expiry' })
      account = { ...account, pots: account.pots.filter(({ until }) => until !== pool.until) }
    }
    for (const [pool, title, name] of currentPools) {
      const { given = 0 } = account.pots.find(({ until }) => until === pool.until) ?? {}
      const deposit = { ...pool, credits: pool.credits - given, given: pool.credits }
      if (deposit.credits > 0) account = withTransaction(account, [deposit], { title, name, kind: 'deposit' })
    }
    if (account !== savedAccount) this.saveAccount(userId, account)
    return account
  }

  balance(userId: string): Record<CreditPool['kind'], number> {
    const { pots } = this.refreshAccount(userId)
    const total = (kind: CreditPool['kind']) => sumOf(pots.filter((pool) => pool.kind === kind))
    return { daily: total('daily'), monthly: total('monthly'), permanent: total('permanent') }
  }

  /** Returns the number of today's new credits the first time it is called on a day, and undefined after that. */
  consumeDailyCreditsNotice(userId: string): number | undefined {
    const account = this.refreshAccount(userId)
    if (account.toldOn === today()) return undefined
    this.saveAccount(userId, { ...account, toldOn: today() })
    return dailyCredits
  }

  /** Returns the limit that keeps the user from starting a task, or undefined if the user can afford it. */
  findShortage(userId: string, mode: Expense['mode']): CreditShortage | undefined {
    const { credits: cost } = priceOf(mode)
    const { pots, movements } = this.refreshAccount(userId)
    const { dailyLimit: planLimit } = this.subscriptions.activePlan(userId)?.plan ?? freePlan
    if (cost > sumOf(pots)) return { limit: 'credits', cost }
    // Only expenses that haven't been refunded have `from`.
    const spentToday = -sumOf(movements.filter(({ date, from }) => from && date.startsWith(today())))
    return spentToday + cost > dailyLimitFor(userId, planLimit) ? { limit: 'daily', cost } : undefined
  }

  /** Pays for a task. If there aren't enough credits, nothing is spent, and the shortage is returned. */
  payForTask(userId: string, { mode, title, conversationId }: Expense): CreditShortage | undefined {
    const shortage = this.findShortage(userId, mode)
    if (shortage) return shortage
    const account = this.refreshAccount(userId)
    const { kind, credits: cost } = priceOf(mode)
    let remainingCost = cost
    const pots = [...account.pots].sort(
      (one, other) => spendingOrder.indexOf(one.kind) - spendingOrder.indexOf(other.kind),
    )
    const expenses = pots.flatMap(({ kind, until, credits }) => {
      const taken = Math.min(remainingCost, credits)
      remainingCost -= taken
      return taken ? [{ kind, until, credits: taken }] : []
    })
    this.saveAccount(
      userId,
      withTransaction(account, expenses.map(negated), { title, kind, conversationId, from: expenses }),
    )
    return undefined
  }

  /** Returns the credits of a failed task to the pools they came from. If a pool has expired since, so do they. */
  refund(userId: string, conversationId: string): void {
    const account = this.refreshAccount(userId)
    const expense = account.movements.find(
      (movement) => movement.conversationId === conversationId && movement.from,
    )
    if (!expense) return
    const movements = account.movements.map((transaction) =>
      transaction === expense ? { ...transaction, from: undefined } : transaction,
    )
    const { title, from } = expense
    this.saveAccount(
      userId,
      withTransaction({ ...account, movements }, from!, { title, kind: 'deposit', conversationId }),
    )
  }

  /** Adds credits that never expire. In the title, {1} stands for the friend's name. */
  addPermanentCredits(userId: string, title: string, credits: number, friendId?: string): void {
    const pool: CreditPool = { kind: 'permanent', until: '', credits }
    this.saveAccount(
      userId,
      withTransaction(this.refreshAccount(userId), [pool], { title, friendId, kind: 'deposit' }),
    )
  }

  /** Limits the number of transactions by merging the oldest into one, so that they still add up to the balance. */
  private saveAccount(userId: string, account: CreditAccount): void {
    const { movements } = account
    const [recent, older] = [movements.slice(0, maxTransactions), movements.slice(maxTransactions - 1)]
    if (movements.length > maxTransactions) {
      const merged = { title: 'Earlier', kind: 'deposit', conversationId: '' }
      recent[maxTransactions - 1] = {
        ...merged,
        credits: sumOf(older),
        date: older[0]!.date,
      }
    }
    this.creditAccounts.put(userId, { ...account, movements: recent })
  }
}

const isDemoAccount = (userId: string) => demoAccounts.some(({ id }) => id === userId)
const dailyLimitFor = (userId: string, planLimit: number) =>
  isDemoAccount(userId) ? Number.POSITIVE_INFINITY : planLimit
const today = () => new Date().toISOString().slice(0, 10)
const sumOf = (amounts: { credits: number }[]) => amounts.reduce((sum, { credits }) => sum + credits, 0)
const negated = (pool: CreditPool): CreditPool => ({ ...pool, credits: -pool.credits })

type TransactionDetails = Pick<CreditTransaction, 'title' | 'kind'> & Partial<CreditTransaction>

/** Applies the changes to the pools and logs them as one transaction. */
function withTransaction(
  account: CreditAccount,
  changes: CreditPool[],
  details: TransactionDetails,
): CreditAccount {
  const pots = new Map(account.pots.map((pool) => [pool.until, pool]))
  for (const change of changes) {
    const pool = pots.get(change.until)
    pots.set(change.until, { ...pool, ...change, credits: (pool?.credits ?? 0) + change.credits })
  }
  const transaction = {
    conversationId: '',
    ...details,
    date: new Date().toISOString(),
    credits: sumOf(changes),
  }
  return { ...account, pots: [...pots.values()], movements: [transaction, ...account.movements] }
}
