import type { SseEvent } from '../../core/api/stream/SseTransformer'

/**
 * Finds what is new in one stream of a task. When it is opened again, the back end may start over, alone or with what
 * the other streams have told, or go on where it was; and it numbers its events as it likes, if at all. So an answer is
 * held against what the streams have told from their beginnings: what repeats them is skipped, and from the first event
 * that doesn't, all is new.
 */
export class TaskNews {
  private readonly beginnings: { told: readonly SseEvent[]; repeated: number }[]
  private isRepeating: boolean
  /** What has repeated no stream as a whole yet: that it began alike may have been chance. */
  private doubtful: SseEvent[] = []

  constructor(
    /** By this stream, before it was opened again. */
    private readonly told: SseEvent[],
    toldByOthers: readonly (readonly SseEvent[])[],
  ) {
    this.isRepeating = told.length > 0
    this.beginnings = [told, ...toldByOthers].map((events) => ({ told: events, repeated: 0 }))
  }

  /** What is new with this event: mostly the event itself, or nothing. */
  in(event: SseEvent): SseEvent[] {
    const known = this.isRepeating
      ? this.beginnings.find(({ told, repeated }) => isSame(told[repeated], event))
      : undefined
    if (known) {
      known.repeated++
      if (known.repeated === known.told.length) this.doubtful = []
      else this.doubtful.push(event)
      return []
    }
    const news = [...this.doubtful, event]
    this.doubtful = []
    this.isRepeating = false
    this.told.push(...news)
    return news
  }
}

const isSame = (known: SseEvent | undefined, { event, data }: SseEvent): boolean =>
  known?.event === event && known.data === data
