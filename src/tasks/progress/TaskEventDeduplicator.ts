import type { SseEvent } from '../../core/api/stream/SseTransformer'

/**
 * Finds what is new in one stream of a task. When it is opened again, the back end may start over, alone or with what
 * the other streams have told, or go on where it was; and it numbers its events as it likes, if at all. So an answer is
 * held against what the streams have told from their beginnings: what repeats them is skipped, and from the first event
 * that doesn't, all is new.
 */
export class TaskEventDeduplicator {
  private readonly replayCandidates: { events: readonly SseEvent[]; matchedCount: number }[]
  private isReplaying: boolean
  /** What has repeated no stream as a whole yet: that it began alike may have been chance. */
  private unconfirmedRepeats: SseEvent[] = []

  constructor(
    /** By this stream, before it was opened again. */
    private readonly seenEvents: SseEvent[],
    toldByOthers: readonly (readonly SseEvent[])[],
  ) {
    this.isReplaying = seenEvents.length > 0
    this.replayCandidates = [seenEvents, ...toldByOthers].map((events) => ({ events, matchedCount: 0 }))
  }

  /** What is new with this event: mostly the event itself, or nothing. */
  filterNew(event: SseEvent): SseEvent[] {
    const known = this.isReplaying
      ? this.replayCandidates.find(({ events, matchedCount }) => isSameEvent(events[matchedCount], event))
      : undefined
    if (known) {
      known.matchedCount++
      if (known.matchedCount === known.events.length) this.unconfirmedRepeats = []
      else this.unconfirmedRepeats.push(event)
      return []
    }
    const news = [...this.unconfirmedRepeats, event]
    this.unconfirmedRepeats = []
    this.isReplaying = false
    this.seenEvents.push(...news)
    return news
  }
}

const isSameEvent = (known: SseEvent | undefined, { event, data }: SseEvent): boolean =>
  known?.event === event && known.data === data
