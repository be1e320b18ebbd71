import { readyAccounts } from '../accounts/readyAccounts'
import { freePlan, taskPrices } from '../membership/plans'
import type { Subscriptions } from '../membership/Subscriptions'
import type { Collection, Store } from '../Store'

export interface Movement {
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
  from?: Pot[] | undefined
}

/** Credits that run out together. */
interface Pot {
  kind: 'daily' | 'monthly' | 'permanent'
  /** The day or the plan's month with which they run out; empty for those that stay. */
  until: string
  credits: number
  /** How many it has been given so far: a larger plan adds the rest. */
  given?: number
}

interface Purse {
  pots: Pot[]
  /** The last day of whose credits the person was told. */
  toldOn?: string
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
const forStarting = 200
/** People who try the app out shouldn't run dry at it. */
const forTrying = 5000
const mostMovements = 500
/** What runs out first is spent first. */
const order: Pot['kind'][] = ['daily', 'monthly', 'permanent']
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

  /** As it is now: what has run out is gone, and what the day and the plan bring is there. */
  open(userId: string): Purse {
    const known = this.purses.get(userId)
    const { plan, month } = this.subscriptions.allowance(userId) ?? { plan: freePlan, month: 'free' }
    const atFirst = isTrial(userId) ? forTrying : forStarting
    const due: [Pot, string, string?][] = [
      [{ kind: 'permanent', until: '', credits: atFirst }, 'Welcome'],
      [{ kind: 'daily', until: today(), credits: eachDay }, 'Daily credits'],
      [{ kind: 'monthly', until: month, credits: plan.credits }, '{1} plan', plan.name],
    ]
    const lasts = ({ until }: Pot) =>
      due.some(([pot]) => pot.until === until) || this.subscriptions.goesOnBeside(userId, until)

    // Those of earlier versions have no pots, and begin anew.
    let purse: Purse = known?.pots ? known : { pots: [], movements: [] }
    for (const pot of purse.pots.filter((pot) => !lasts(pot))) {
      const title = pot.kind === 'daily' ? 'Daily credits ran out' : 'Monthly credits ran out'
      if (pot.credits) purse = moved(purse, [negative(pot)], { title, kind: 'expiry' })
      purse = { ...purse, pots: purse.pots.filter(({ until }) => until !== pot.until) }
    }
    for (const [pot, title, name] of due) {
      const { given = 0 } = purse.pots.find(({ until }) => until === pot.until) ?? {}
      const more = { ...pot, credits: pot.credits - given, given: pot.credits }
      if (more.credits > 0) purse = moved(purse, [more], { title, name, kind: 'deposit' })
    }
    if (purse !== known) this.keep(userId, purse)
    return purse
  }

  balance(userId: string): Record<Pot['kind'], number> {
    const { pots } = this.open(userId)
    const of = (kind: Pot['kind']) => sumOf(pots.filter((pot) => pot.kind === kind))
    return { daily: of('daily'), monthly: of('monthly'), permanent: of('permanent') }
  }

  /** How many credits this day has brought, when the person hasn't heard of them yet. */
  newsOfToday(userId: string): number | undefined {
    const purse = this.open(userId)
    if (purse.toldOn === today()) return undefined
    this.keep(userId, { ...purse, toldOn: today() })
    return eachDay
  }

  /** Why this person can't have it, as things stand. */
  shortageFor(userId: string, mode: Purpose['mode']): Shortage | undefined {
    const { credits: cost } = priceOf(mode)
    const { pots, movements } = this.open(userId)
    const { eachDay: mostToday } = this.subscriptions.allowance(userId)?.plan ?? freePlan
    if (cost > sumOf(pots)) return { limit: 'credits', cost }
    const spentToday = -sumOf(movements.filter(({ date, from }) => from && date.startsWith(today())))
    return spentToday + cost > mostOf(userId, mostToday) ? { limit: 'daily', cost } : undefined
  }

  /** Takes what it costs, first from what runs out first. Nothing is taken when there isn't enough. */
  spend(userId: string, { mode, title, conversationId }: Purpose): Shortage | undefined {
    const shortage = this.shortageFor(userId, mode)
    if (shortage) return shortage
    const purse = this.open(userId)
    const { kind, credits: cost } = priceOf(mode)
    let owed = cost
    const pots = [...purse.pots].sort((one, other) => order.indexOf(one.kind) - order.indexOf(other.kind))
    const from = pots.flatMap(({ kind, until, credits }) => {
      const taken = Math.min(owed, credits)
      owed -= taken
      return taken ? [{ kind, until, credits: taken }] : []
    })
    this.keep(userId, moved(purse, from.map(negative), { title, kind, conversationId, from }))
    return undefined
  }

  /** What a task has cost that came to nothing goes where it came from, and runs out with it. */
  giveBack(userId: string, conversationId: string): void {
    const purse = this.open(userId)
    const spent = purse.movements.find(
      (movement) => movement.conversationId === conversationId && movement.from,
    )
    if (!spent) return
    const movements = purse.movements.map((each) => (each === spent ? { ...each, from: undefined } : each))
    const { title, from } = spent
    this.keep(userId, moved({ ...purse, movements }, from!, { title, kind: 'deposit', conversationId }))
  }

  /** Credits that stay, as for an invitation. The title may name a friend: "{1} joined". */
  give(userId: string, title: string, credits: number, friendId?: string): void {
    const pot: Pot = { kind: 'permanent', until: '', credits }
    this.keep(userId, moved(this.open(userId), [pot], { title, friendId, kind: 'deposit' }))
  }

  /** The oldest movements become one, so that the sum stays right. */
  private keep(userId: string, purse: Purse): void {
    const { movements } = purse
    const [listed, older] = [movements.slice(0, mostMovements), movements.slice(mostMovements - 1)]
    if (older.length > 1) {
      const earlier = { title: 'Earlier', kind: 'deposit', conversationId: '' }
      listed[mostMovements - 1] = { ...earlier, credits: sumOf(older), date: older[0]!.date }
    }
    this.purses.put(userId, { ...purse, movements: listed })
  }
}

const isTrial = (userId: string) => readyAccounts.some(({ id }) => id === userId)
const mostOf = (userId: string, most: number) => (isTrial(userId) ? Number.POSITIVE_INFINITY : most)
const today = () => new Date().toISOString().slice(0, 10)
const sumOf = (amounts: { credits: number }[]) => amounts.reduce((sum, { credits }) => sum + credits, 0)
const negative = (pot: Pot): Pot => ({ ...pot, credits: -pot.credits })

type Noted = Pick<Movement, 'title' | 'kind'> & Partial<Movement>

/** Changes what is in the pots, and writes it down: the log adds up to the balance. */
function moved(purse: Purse, changes: Pot[], noted: Noted): Purse {
  const pots = new Map(purse.pots.map((pot) => [pot.until, pot]))
  for (const change of changes) {
    const pot = pots.get(change.until)
    pots.set(change.until, { ...pot, ...change, credits: (pot?.credits ?? 0) + change.credits })
  }
  const movement = { conversationId: '', ...noted, date: new Date().toISOString(), credits: sumOf(changes) }
  return { ...purse, pots: [...pots.values()], movements: [movement, ...purse.movements] }
}
