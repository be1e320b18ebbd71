import { setTimeout as pause } from 'node:timers/promises'
import type { Collection, Store } from '../../Store'

export interface WorkEvent {
  event: string
  data: unknown
  /** In milliseconds after the one before it. */
  after: number
  /** Whoever is listening is cut off before it. */
  isCut?: boolean
  /** Nobody else gets it. */
  onlyFor?: string
}

/** What is written down before it happens. */
export interface Plan {
  events: WorkEvent[]
  /** At a human pace also where everything else is hurried. */
  isSlow?: boolean
}

interface Work {
  groupId: string
  startedAt: number
  events: WorkEvent[]
}

/**
 * How the assistant works on its tasks, by conversation id. All of it is written down when a task begins and told as
 * time passes: to anybody, from any place on, also after a restart.
 */
export class Works {
  private readonly works: Collection<Work>

  constructor(
    store: Store,
    private readonly closing: AbortSignal,
    private readonly settings: { isHurried: boolean },
  ) {
    this.works = store.collection('assistant.works')
  }

  get(id: string): Work | undefined {
    return this.works.get(id)
  }

  begin(id: string, groupId: string, { events, isSlow = false }: Plan): void {
    const isHurried = this.settings.isHurried && !isSlow
    const paced = isHurried ? events.map((event) => ({ ...event, after: 0 })) : events
    this.works.put(id, { groupId, startedAt: Date.now(), events: paced })
  }

  /** Resolves when the last event is told. */
  async end(id: string): Promise<void> {
    const { startedAt, events } = this.works.get(id)!
    await this.until(startedAt + timeOf(events))
  }

  /** The events as a stream for one person, numbered from 1; those up to `after` are left out. */
  async *tell({ startedAt, events }: Work, personId: string, after = 0): AsyncGenerator<string> {
    let due = startedAt
    let told = ''
    for (const [index, { event, data, after: wait, isCut, onlyFor = personId }] of events.entries()) {
      due += wait
      if (index < after || onlyFor !== personId) continue
      if (due > Date.now()) {
        if (told) yield told
        told = ''
        await this.until(due)
        if (isCut) throw new Error('Cut off, as it was asked for')
      }
      told += `id: ${index + 1}\nevent: ${event}\ndata: ${JSON.stringify(data)}\n\n`
    }
    if (told) yield told
  }

  private async until(time: number): Promise<void> {
    await pause(Math.max(0, time - Date.now()), undefined, { signal: this.closing })
  }
}

const timeOf = (events: readonly WorkEvent[]) => events.reduce((sum, { after }) => sum + after, 0)
