import type { Collection, Store } from '../Store'

interface Movement {
  conversationId: string
  title: string
  /** ISO, in UTC. */
  date: string
  kind: string
  /** Negative for what was spent. */
  credits: number
}

interface Purse {
  /** Given anew each day; what is left of them runs out with it. */
  daily: number
  day: string
  /** Those that stay. */
  permanent: number
  /** Newest first. */
  movements: Movement[]
}

const eachDay = 100
const atFirst = 200
const mostMovements = 500
/** By the `SearchType` of a task. */
const prices: Record<number, { kind: string; credits: number }> = {
  3: { kind: 'ai_slides', credits: 60 },
  4: { kind: 'ai_design', credits: 20 },
  6: { kind: 'research', credits: 40 },
}

/** What everybody may still ask of the assistant. The log adds up to the balance. */
export class Credits {
  private readonly purses: Collection<Purse>

  constructor(store: Store) {
    this.purses = store.collection('credits')
  }

  /** True when this is the first look of the day: its credits have just been added. */
  open(userId: string): { purse: Purse; isNewDay: boolean } {
    const day = new Date().toISOString().slice(0, 10)
    const known = this.purses.get(userId)
    if (known?.day === day) return { purse: known, isNewDay: false }
    const movements = known?.movements ?? [movement('Welcome', 'deposit', atFirst)]
    if (known?.daily) movements.unshift(movement('Daily credits ran out', 'deposit', -known.daily))
    movements.unshift(movement('Daily credits', 'deposit', eachDay))
    const purse = { daily: eachDay, day, permanent: known?.permanent ?? atFirst, movements }
    this.keep(userId, purse)
    return { purse, isNewDay: true }
  }

  /** Takes what a finished task costs, first from what runs out first. */
  spend(userId: string, task: { mode: number; title: string; conversationId: string }): void {
    const { purse } = this.open(userId)
    const price = prices[task.mode] ?? prices[6]!
    const cost = Math.min(price.credits, purse.daily + purse.permanent)
    const fromDaily = Math.min(cost, purse.daily)
    this.keep(userId, {
      ...purse,
      daily: purse.daily - fromDaily,
      permanent: purse.permanent - (cost - fromDaily),
      movements: [movement(task.title, price.kind, -cost, task.conversationId), ...purse.movements],
    })
  }

  /** Credits that stay, as for an invitation. */
  give(userId: string, title: string, credits: number): void {
    const { purse } = this.open(userId)
    this.keep(userId, {
      ...purse,
      permanent: purse.permanent + credits,
      movements: [movement(title, 'deposit', credits), ...purse.movements],
    })
  }

  private keep(userId: string, purse: Purse): void {
    this.purses.put(userId, { ...purse, movements: purse.movements.slice(0, mostMovements) })
  }
}

const movement = (title: string, kind: string, credits: number, conversationId = ''): Movement => ({
  conversationId,
  title,
  date: new Date().toISOString(),
  kind,
  credits,
})
