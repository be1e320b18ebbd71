import type { SseEvent } from '../../core/api/stream/SseTransformer'
import type { StreamListener } from '../../core/api/stream/StreamRequest'
import { TaskEventDeduplicator } from './TaskEventDeduplicator'

/** Whose work is told. */
export interface StreamOwner {
  /** The user has it open. */
  readonly isWatched: boolean
  readonly streams: readonly TaskStream[]
  handleEvents(news: readonly SseEvent[]): void
  onStreamStateChange(stream: TaskStream): void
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
const secondMs = 1000
const maxQuickRetries = 3
const slowRetryDelay = 15 * secondMs

/** Browsers open six connections to a back end at most, and the rest of the app needs some. */
const maxConnections = 4
/** Of more streams that the user watches, each is open for so long, and then the next. */
const connectionTurnMs = 5 * secondMs

const connectedStreams = new Set<TaskStream>()

/** One of the streams in which the work on a task is told. It is opened again until it has come to its end. */
export class TaskStream {
  state: State = 'open'
  lastActivityAt = Date.now()
  private readonly receivedEvents: SseEvent[] = []
  /** Since something new arrived. */
  private failures = 0
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined
  private cancelRequest = () => {}

  constructor(
    private readonly owner: StreamOwner,
    /** Asks the back end, and returns the way to stop that. */
    private readonly startRequest: (listener: StreamListener) => () => void,
    /** It answers a go-ahead, which would have to be given again if it were interrupted. */
    private readonly isConfirmation = false,
  ) {}

  get isActive(): boolean {
    return this.state === 'open' || this.state === 'waiting'
  }

  open(): void {
    this.close()
    if (this.state !== 'waiting') this.setState('open')
    if (!this.freeConnection()) {
      this.openAfter(connectionTurnMs)
      return
    }
    connectedStreams.add(this)
    const others = this.owner.streams.filter((stream) => stream !== this)
    const news = new TaskEventDeduplicator(
      this.receivedEvents,
      others.map(({ receivedEvents }) => receivedEvents),
    )
    this.cancelRequest = this.startRequest({
      onOpen: () => {
        this.lastActivityAt = Date.now()
        this.setState('open')
      },
      onEvents: (events) => {
        this.lastActivityAt = Date.now()
        const fresh = events.flatMap((event) => news.filterNew(event))
        if (fresh.length > 0) this.failures = 0
        this.owner.handleEvents(fresh)
      },
      onError: ({ isRefused }) => {
        this.close()
        this.failures++
        // Soon at first. Then at leisure, unless the back end itself has said no.
        const isPatient = this.failures <= maxQuickRetries
        if (isRefused && !isPatient) return this.setState('refused')
        this.openAfter(isPatient ? this.failures * secondMs : slowRetryDelay)
        this.setState('waiting')
      },
      onEnd: () => {
        this.close()
        this.setState('ended')
      },
    })
  }

  /** Opens it if nothing else will. */
  restartIfStopped(): void {
    if (this.isActive || this.state === 'ended') return
    this.failures = 0
    this.open()
  }

  /**
   * Opens it again if it has been silent for so long, for it may have died without a word. What was sent to a phone that
   * slept comes first: a back end that goes on wouldn't tell it twice. An answer is left alone, since its go-ahead would
   * order the work once more; what a dead one missed is read when the task is finished.
   */
  reconnectIfSilent(silence: number): void {
    if (this.state === 'waiting') this.open()
    else if (connectedStreams.has(this) && !this.isConfirmation) {
      clearTimeout(this.reconnectTimer)
      this.reconnectTimer = setTimeout(
        () => Date.now() - this.lastActivityAt >= silence && this.open(),
        secondMs,
      )
    }
  }

  openAfter(time: number): void {
    this.reconnectTimer = setTimeout(() => this.open(), time)
  }

  close(): void {
    clearTimeout(this.reconnectTimer)
    this.cancelRequest()
    connectedStreams.delete(this)
  }

  /** When there are too many, one gives way that nobody watches, or else the one that was opened first. No answer does. */
  private freeConnection(): boolean {
    if (connectedStreams.size < maxConnections) return true
    const others = [...connectedStreams].filter((stream) => !stream.isConfirmation)
    const least = others.find(({ owner }) => !owner.isWatched) ?? others[0]
    least?.yieldConnection()
    return least !== undefined
  }

  private yieldConnection(): void {
    this.close()
    if (this.owner.isWatched) this.openAfter(connectionTurnMs)
    else this.setState('resting')
  }

  private setState(state: State): void {
    if (this.state === state) return
    this.state = state
    this.owner.onStreamStateChange(this)
  }
}
