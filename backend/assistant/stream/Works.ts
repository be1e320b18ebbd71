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
  /** It is told to those only who have given the go-ahead, in answer to that. */
  isAnswer?: boolean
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
 * time passes: to anybody, from the beginning, also after a restart.
 */
export class Works {
  private readonly works: Collection<Work>
  /** Wakes those who wait for what comes next in a work. */
  private readonly waiting = new Map<string, AbortController>()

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

  /** Nothing more happens: whoever listens hears the end. */
  stop(id: string): void {
    const work = this.works.get(id)
    if (!work) return
    let due = work.startedAt
    const told = work.events.filter(({ after }) => {
      due += after
      return due <= Date.now()
    })
    this.works.put(id, { ...work, events: [...told, { event: 'final_session_state', data: {}, after: 0 }] })
    this.waiting.get(id)?.abort()
    this.waiting.delete(id)
  }

  /** Resolves when the last event is told. */
  async end(id: string): Promise<void> {
    while (!this.isOver(id)) await this.until(id, endOf(this.works.get(id)!))
  }

  isOver(id: string): boolean {
    const work = this.works.get(id)
    return work !== undefined && endOf(work) <= Date.now()
  }

  /** The events as a stream for one person: what answers a go-ahead, or everything else. */
  async *tell(id: string, personId: string, toldAsAnswer = false): AsyncGenerator<string> {
    let due = this.works.get(id)?.startedAt ?? 0
    let told = ''
    let awaited = -1
    for (let index = 0; ; ) {
      const { events = [] } = this.works.get(id) ?? {}
      const next = events[index]
      if (!next) break
      const { event, data, after: wait, isCut, onlyFor = personId, isAnswer = false } = next
      const isOver = isAnswer && hasGoneOn(events.slice(index + 1), due + wait)
      const isHeard = isAnswer === toldAsAnswer && onlyFor === personId && !isOver
      if (isHeard && due + wait > Date.now()) {
        if (told) yield told
        told = ''
        awaited = index
        await this.until(id, due + wait)
        // It may have been stopped in the meantime.
        continue
      }
      if (isHeard && isCut && awaited === index) throw new Error('Cut off, as it was asked for')
      due += wait
      index++
      if (isHeard) told += `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`
    }
    if (told) yield told
  }

  private async until(id: string, time: number): Promise<void> {
    const stopping = this.waiting.get(id) ?? new AbortController()
    this.waiting.set(id, stopping)
    const signal = AbortSignal.any([this.closing, stopping.signal])
    await pause(Math.max(1, time - Date.now()), undefined, { signal }).catch(() => {})
    this.closing.throwIfAborted()
  }
}

const endOf = ({ startedAt, events }: Work) => startedAt + timeOf(events)

const timeOf = (events: readonly WorkEvent[]) => events.reduce((sum, { after }) => sum + after, 0)

/** Something else is being done by now than what came before these events. */
function hasGoneOn(events: readonly WorkEvent[], begunAt: number): boolean {
  const next = events.findIndex(({ event }) => event === 'rainbow_fonts')
  return begunAt + timeOf(next < 0 ? events : events.slice(0, next + 1)) <= Date.now()
}
