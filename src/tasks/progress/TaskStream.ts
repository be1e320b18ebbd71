import type { SseEvent } from '../../core/api/stream/SseTransformer'
import type { StreamListener } from '../../core/api/stream/StreamRequest'
import { TaskNews } from './TaskNews'

/** Whose work is told. */
export interface StreamOwner {
  /** The user has it open. */
  readonly isWatched: boolean
  readonly streams: readonly TaskStream[]
  take(news: readonly SseEvent[]): void
  onChange(stream: TaskStream): void
}

type State =
  | 'open'
  /** Cut off; it goes on by itself. */
  | 'waiting'
  /** Others needed its connection more. */
  | 'resting'
  | 'ended'
  /** The back end has said no, time and again. */
  | 'refused'

/** In milliseconds. */
const second = 1000
const patience = 3
const longWait = 15 * second

/** Browsers open six connections to a back end at most, and the rest of the app needs some. */
const mostAtOnce = 4
/** Of more streams that the user watches, each is open for so long, and then the next. */
const turn = 5 * second

const connected = new Set<TaskStream>()

/** One of the streams in which the work on a task is told. It is opened again until it has come to its end. */
export class TaskStream {
  state: State = 'open'
  heardAt = Date.now()
  private readonly told: SseEvent[] = []
  /** Since something new arrived. */
  private failures = 0
  private timer: ReturnType<typeof setTimeout> | undefined
  private cancel = () => {}

  constructor(
    private readonly owner: StreamOwner,
    /** Asks the back end, and returns the way to stop that. */
    private readonly ask: (listener: StreamListener) => () => void,
    /** It answers a go-ahead, which would have to be given again if it were interrupted. */
    private readonly isAnswer = false,
  ) {}

  get isUnderWay(): boolean {
    return this.state === 'open' || this.state === 'waiting'
  }

  open(): void {
    this.close()
    if (this.state !== 'waiting') this.enter('open')
    if (!this.findRoom()) {
      this.openIn(turn)
      return
    }
    connected.add(this)
    const others = this.owner.streams.filter((stream) => stream !== this)
    const news = new TaskNews(
      this.told,
      others.map(({ told }) => told),
    )
    this.cancel = this.ask({
      onOpened: () => {
        this.heardAt = Date.now()
        this.enter('open')
      },
      onEvents: (events) => {
        this.heardAt = Date.now()
        const fresh = events.flatMap((event) => news.in(event))
        if (fresh.length > 0) this.failures = 0
        this.owner.take(fresh)
      },
      onBroken: ({ isRefused }) => {
        this.close()
        this.failures++
        // Soon at first. Then at leisure, unless the back end itself has said no.
        const isPatient = this.failures <= patience
        if (isRefused && !isPatient) return this.enter('refused')
        this.openIn(isPatient ? this.failures * second : longWait)
        this.enter('waiting')
      },
      onEnded: () => {
        this.close()
        this.enter('ended')
      },
    })
  }

  /** Opens it if nothing else will. */
  wake(): void {
    if (this.isUnderWay || this.state === 'ended') return
    this.failures = 0
    this.open()
  }

  /**
   * Opens it again if it has been silent for so long, for it may have died without a word. What was sent to a phone that
   * slept comes first: a back end that goes on wouldn't tell it twice. An answer is left alone, since its go-ahead would
   * order the work once more; what a dead one missed is read when the task is finished.
   */
  doubt(silence: number): void {
    if (this.state === 'waiting') this.open()
    else if (connected.has(this) && !this.isAnswer) {
      clearTimeout(this.timer)
      this.timer = setTimeout(() => Date.now() - this.heardAt >= silence && this.open(), second)
    }
  }

  openIn(time: number): void {
    this.timer = setTimeout(() => this.open(), time)
  }

  close(): void {
    clearTimeout(this.timer)
    this.cancel()
    connected.delete(this)
  }

  /** When there are too many, one gives way that nobody watches, or else the one that was opened first. No answer does. */
  private findRoom(): boolean {
    if (connected.size < mostAtOnce) return true
    const others = [...connected].filter((stream) => !stream.isAnswer)
    const least = others.find(({ owner }) => !owner.isWatched) ?? others[0]
    least?.giveWay()
    return least !== undefined
  }

  private giveWay(): void {
    this.close()
    if (this.owner.isWatched) this.openIn(turn)
    else this.enter('resting')
  }

  private enter(state: State): void {
    if (this.state === state) return
    this.state = state
    this.owner.onChange(this)
  }
}
