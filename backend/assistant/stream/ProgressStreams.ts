import { setTimeout as pause } from 'node:timers/promises'
import type { Collection, Store } from '../../Store'

export interface ProgressEvent {
  event: string
  data: unknown
  /** Delay after the previous event, in ms. */
  after: number
  /** Disconnects clients that are waiting for this event, to simulate a lost connection. */
  isCut?: boolean
  /** Id of the only user who gets this event. */
  onlyFor?: string
  /** Only sent to users who tap the button to continue. */
  isAnswer?: boolean
}

/** The events of a task, which are planned before it starts. */
export interface ProgressPlan {
  events: ProgressEvent[]
  /** Keeps the delays even if the settings skip them. */
  isSlow?: boolean
}

interface ProgressStream {
  groupId: string
  startedAt: number
  events: ProgressEvent[]
}

/**
 * Progress of the assistant's tasks, by conversation id. All events are stored when a task starts and become due over
 * time, so clients can stream them from the beginning, even after a restart.
 */
export class ProgressStreams {
  private readonly streams: Collection<ProgressStream>
  /** Interrupt the wait for a task's next event when the task is stopped. */
  private readonly stopControllers = new Map<string, AbortController>()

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
    const skipsDelays = this.settings.skipsDelays && !isSlow
    const timedEvents = skipsDelays ? events.map((event) => ({ ...event, after: 0 })) : events
    this.streams.put(id, { groupId, startedAt: Date.now(), events: timedEvents })
  }

  /** Drops the events that aren't due yet, and ends the stream. */
  stop(id: string): void {
    const stream = this.streams.get(id)
    if (!stream) return
    let dueAt = stream.startedAt
    const pastEvents = stream.events.filter(({ after }) => {
      dueAt += after
      return dueAt <= Date.now()
    })
    this.streams.put(id, {
      ...stream,
      events: [...pastEvents, { event: 'final_session_state', data: {}, after: 0 }],
    })
    this.stopControllers.get(id)?.abort()
    this.stopControllers.delete(id)
  }

  /** Resolves when the last event is due. */
  async waitUntilDone(id: string): Promise<void> {
    while (!this.isDone(id)) await this.waitUntil(id, endTime(this.streams.get(id)!))
  }

  isDone(id: string): boolean {
    const stream = this.streams.get(id)
    return stream !== undefined && endTime(stream) <= Date.now()
  }

  /** Streams a task's events for a user: either the answer to the button to continue, or everything else. */
  async *streamEvents(id: string, userId: string, isForAnswer = false): AsyncGenerator<string> {
    let previousDueAt = this.streams.get(id)?.startedAt ?? 0
    let pendingText = ''
    let awaitedIndex = -1
    for (let index = 0; ; ) {
      const { events = [] } = this.streams.get(id) ?? {}
      const next = events[index]
      if (!next) break
      const { event, data, after, isCut, onlyFor = userId, isAnswer = false } = next
      const dueAt = previousDueAt + after
      const isOutdated = isAnswer && hasNextStepStarted(events.slice(index + 1), dueAt)
      const isForUser = isAnswer === isForAnswer && onlyFor === userId && !isOutdated
      if (isForUser && dueAt > Date.now()) {
        if (pendingText) yield pendingText
        pendingText = ''
        awaitedIndex = index
        await this.waitUntil(id, dueAt)
        // Get the event again, because the task may have been stopped meanwhile.
        continue
      }
      if (isForUser && isCut && awaitedIndex === index)
        throw new Error('Cut off to simulate a lost connection')
      previousDueAt = dueAt
      index++
      if (isForUser) pendingText += `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`
    }
    if (pendingText) yield pendingText
  }

  private async waitUntil(id: string, time: number): Promise<void> {
    const stopController = this.stopControllers.get(id) ?? new AbortController()
    this.stopControllers.set(id, stopController)
    const signal = AbortSignal.any([this.closingSignal, stopController.signal])
    await pause(Math.max(1, time - Date.now()), undefined, { signal }).catch(() => {})
    this.closingSignal.throwIfAborted()
  }
}

const endTime = ({ startedAt, events }: ProgressStream) => startedAt + totalDuration(events)

const totalDuration = (events: readonly ProgressEvent[]) => events.reduce((sum, { after }) => sum + after, 0)

/** True if the first step in `laterEvents` has started. `startedAt` is when the event before them was due. */
function hasNextStepStarted(laterEvents: readonly ProgressEvent[], startedAt: number): boolean {
  const nextStepIndex = laterEvents.findIndex(({ event }) => event === 'rainbow_fonts')
  return (
    startedAt + totalDuration(nextStepIndex < 0 ? laterEvents : laterEvents.slice(0, nextStepIndex + 1)) <=
    Date.now()
  )
}
