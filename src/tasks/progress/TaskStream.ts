import type { SseEvent } from '../../core/api/stream/SseTransformer'
import type { StreamListener } from '../../core/api/stream/StreamRequest'
import { TaskEventDeduplicator } from './TaskEventDeduplicator'

/** The controller that a stream belongs to. */
export interface StreamOwner {
  /** True while the user has the task open. */
  readonly isWatched: boolean
  readonly streams: readonly TaskStream[]
  handleEvents(events: readonly SseEvent[]): void
  onStreamStateChange(stream: TaskStream): void
}

type State =
  | 'open'
  /** Disconnected. Reconnects automatically. */
  | 'waiting'
  /** Closed in favor of other streams, until the user opens the task again. */
  | 'resting'
  | 'ended'
  /** Rejected by the back end several times. */
  | 'refused'

const secondMs = 1000
const maxQuickRetries = 3
const slowRetryDelay = 15 * secondMs

/** Browsers open up to six HTTP/1.1 connections per host, and the rest of the app needs some of them. */
const maxConnections = 4
/** If the user is watching more than `maxConnections` streams, they take turns of this length. */
const connectionTurnMs = 5 * secondMs

const connectedStreams = new Set<TaskStream>()

/** A stream of events about the work on a task. Reconnects until the stream has ended. */
export class TaskStream {
  state: State = 'open'
  lastActivityAt = Date.now()
  private readonly receivedEvents: SseEvent[] = []
  /** Number of failures since the last new event. */
  private failureCount = 0
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined
  private cancelRequest = () => {}

  constructor(
    private readonly owner: StreamOwner,
    /** Sends the request and returns a function that cancels it. */
    private readonly startRequest: (listener: StreamListener) => () => void,
    /** True for the response to a confirmation, which would have to be sent again after an interruption. */
    private readonly isConfirmation = false,
  ) {}

  get isActive(): boolean {
    return this.state === 'open' || this.state === 'waiting'
  }

  open(): void {
    this.close()
    // A reconnecting stream stays `waiting` until it's connected.
    if (this.state !== 'waiting') this.setState('open')
    if (!this.makeRoomForConnection()) {
      this.openAfter(connectionTurnMs)
      return
    }
    connectedStreams.add(this)
    const others = this.owner.streams.filter((stream) => stream !== this)
    const deduplicator = new TaskEventDeduplicator(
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
        const newEvents = events.flatMap((event) => deduplicator.filterNew(event))
        if (newEvents.length > 0) this.failureCount = 0
        this.owner.handleEvents(newEvents)
      },
      onError: ({ isRefused }) => {
        this.close()
        this.failureCount++
        // Retry quickly at first, and then slowly. Give up if the back end itself has rejected the request.
        const isQuickRetry = this.failureCount <= maxQuickRetries
        if (isRefused && !isQuickRetry) return this.setState('refused')
        this.openAfter(isQuickRetry ? this.failureCount * secondMs : slowRetryDelay)
        this.setState('waiting')
      },
      onEnd: () => {
        this.close()
        this.setState('ended')
      },
    })
  }

  /** Reopens a stream that doesn't reconnect by itself. */
  restartIfStopped(): void {
    if (this.isActive || this.state === 'ended') return
    this.failureCount = 0
    this.open()
  }

  /**
   * Reopens a stream that has been silent for this long, because the connection may be dead. First waits a second for
   * events that were sent while the phone was asleep, because the back end may not repeat them.
   *
   * Leaves the response to a confirmation alone, because confirming again would order the work twice. Missed events are
   * loaded from the history when the task is finished.
   */
  reconnectIfSilent(silenceMs: number): void {
    if (this.state === 'waiting') this.open()
    else if (connectedStreams.has(this) && !this.isConfirmation) {
      clearTimeout(this.reconnectTimer)
      this.reconnectTimer = setTimeout(
        () => Date.now() - this.lastActivityAt >= silenceMs && this.open(),
        secondMs,
      )
    }
  }

  openAfter(delay: number): void {
    this.reconnectTimer = setTimeout(() => this.open(), delay)
  }

  close(): void {
    clearTimeout(this.reconnectTimer)
    this.cancelRequest()
    connectedStreams.delete(this)
  }

  /**
   * Closes another stream if there are too many: one that isn't being watched, or else the oldest. Never closes the
   * response to a confirmation. Returns false if no stream can be closed.
   */
  private makeRoomForConnection(): boolean {
    if (connectedStreams.size < maxConnections) return true
    const closable = [...connectedStreams].filter((stream) => !stream.isConfirmation)
    const streamToClose = closable.find(({ owner }) => !owner.isWatched) ?? closable[0]
    streamToClose?.yieldConnection()
    return streamToClose !== undefined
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
