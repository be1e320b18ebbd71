import { setTimeout as pause } from 'node:timers/promises'
import type { Collection, Store } from '../../Store'

export interface ProgressEvent {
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
export interface ProgressPlan {
  events: ProgressEvent[]
  /** At a human pace also where everything else is hurried. */
  isSlow?: boolean
}

interface ProgressStream {
  groupId: string
  startedAt: number
  events: ProgressEvent[]
}

/**
 * How the assistant works on its tasks, by conversation id. All of it is written down when a task begins and told as
 * time passes: to anybody, from the beginning, also after a restart.
 */
export class ProgressStreams {
  private readonly streams: Collection<ProgressStream>
  /** Wakes those who wait for what comes next in a work. */
  private readonly wakeUpSignals = new Map<string, AbortController>()

  constructor(
    store: Store,
    private readonly closingSignal: AbortSignal,
    private readonly settings: { skipsDelays: boolean },
  ) {
    this.streams = store.collection('assistant.works')
  }

  get(id: string): ProgressStream | undefined {
    return this.streams.get(id)
  }

  start(id: string, groupId: string, { events, isSlow = false }: ProgressPlan): void {
    const isHurried = this.settings.skipsDelays && !isSlow
    const paced = isHurried ? events.map((event) => ({ ...event, after: 0 })) : events
    this.streams.put(id, { groupId, startedAt: Date.now(), events: paced })
  }

  /** Nothing more happens: whoever listens hears the end. */
  stop(id: string): void {
    const work = this.streams.get(id)
    if (!work) return
    let due = work.startedAt
    const told = work.events.filter(({ after }) => {
      due += after
      return due <= Date.now()
    })
    this.streams.put(id, { ...work, events: [...told, { event: 'final_session_state', data: {}, after: 0 }] })
    this.wakeUpSignals.get(id)?.abort()
    this.wakeUpSignals.delete(id)
  }

  /** Resolves when the last event is told. */
  async waitUntilDone(id: string): Promise<void> {
    while (!this.isDone(id)) await this.waitUntil(id, endTime(this.streams.get(id)!))
  }

  isDone(id: string): boolean {
    const work = this.streams.get(id)
    return work !== undefined && endTime(work) <= Date.now()
  }

  /** The events as a stream for one person: what answers a go-ahead, or everything else. */
  async *streamEvents(id: string, personId: string, toldAsAnswer = false): AsyncGenerator<string> {
    let due = this.streams.get(id)?.startedAt ?? 0
    let told = ''
    let awaited = -1
    for (let index = 0; ; ) {
      const { events = [] } = this.streams.get(id) ?? {}
      const next = events[index]
      if (!next) break
      const { event, data, after: wait, isCut, onlyFor = personId, isAnswer = false } = next
      const isOver = isAnswer && hasNextStepStarted(events.slice(index + 1), due + wait)
      const isHeard = isAnswer === toldAsAnswer && onlyFor === personId && !isOver
      if (isHeard && due + wait > Date.now()) {
        if (told) yield told
        told = ''
        awaited = index
        await this.waitUntil(id, due + wait)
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

  private async waitUntil(id: string, time: number): Promise<void> {
    const stopping = this.wakeUpSignals.get(id) ?? new AbortController()
    this.wakeUpSignals.set(id, stopping)
    const signal = AbortSignal.any([this.closingSignal, stopping.signal])
    await pause(Math.max(1, time - Date.now()), undefined, { signal }).catch(() => {})
    this.closingSignal.throwIfAborted()
  }
}

const endTime = ({ startedAt, events }: ProgressStream) => startedAt + totalDuration(events)

const totalDuration = (events: readonly ProgressEvent[]) => events.reduce((sum, { after }) => sum + after, 0)

/** Something else is being done by now than what came before these events. */
function hasNextStepStarted(events: readonly ProgressEvent[], begunAt: number): boolean {
  const next = events.findIndex(({ event }) => event === 'rainbow_fonts')
  return begunAt + totalDuration(next < 0 ? events : events.slice(0, next + 1)) <= Date.now()
}
