import type { SseEvent } from '../../core/api/stream/SseTransformer'

/**
 * Skips events that the back end repeats when a stream is reopened. The back end may replay the stream from the start,
 * with or without the events of the task's other streams, or just continue, and event ids are unreliable. Therefore,
 * events are compared with those already received, in order. From the first one that doesn't match, all are new.
 */
export class TaskEventDeduplicator {
  private readonly replayCandidates: { events: readonly SseEvent[]; matchedCount: number }[]
  private isReplaying: boolean
  /** Events that match the start of a stream, but not yet all of it. They may be new events that only look the same. */
  private unconfirmedRepeats: SseEvent[] = []

  constructor(
    /** Received by this stream before it was reopened. */
    private readonly seenEvents: SseEvent[],
    eventsOfOtherStreams: readonly (readonly SseEvent[])[],
  ) {
    this.isReplaying = seenEvents.length > 0
    this.replayCandidates = [seenEvents, ...eventsOfOtherStreams].map((events) => ({
      events,
      matchedCount: 0,
    }))
  }

  /** Returns the events that are known to be new now: usually this one or none. */
  filterNew(event: SseEvent): SseEvent[] {
    const candidate = this.isReplaying
      ? this.replayCandidates.find(({ events, matchedCount }) => isSameEvent(events[matchedCount], event))
      : undefined
    if (candidate) {
      candidate.matchedCount++
      // If the whole stream was repeated, none of these events were new.
      if (candidate.matchedCount === candidate.events.length) this.unconfirmedRepeats = []
      else this.unconfirmedRepeats.push(event)
      return []
    }
    const newEvents = [...this.unconfirmedRepeats, event]
    this.unconfirmedRepeats = []
    this.isReplaying = false
    this.seenEvents.push(...newEvents)
    return newEvents
  }
}

const isSameEvent = (seen: SseEvent | undefined, { event, data }: SseEvent): boolean =>
  seen?.event === event && seen.data === data
