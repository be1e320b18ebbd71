import { serverClock } from '../serverClock'
import { ImError } from './ImClient'
import type { ImEvent } from './ImEvent'
import { ImSession, type SessionState } from './ImSession'
import type { ImStore } from './ImStore'
import type { LoginStore } from './LoginStore'
import { createImError, type Question, type Questions } from './protocol'

/** What a tab asks of the tab that has the session, besides the service's own questions. */
interface SessionCommands {
  /** With the login that the tab has just saved. */
  logIn: Record<string, never>
  logOut: Record<string, never>
}

type SessionRequest =
  { order: keyof SessionCommands } | { [Q in Question]: { question: Q; ask: Questions[Q]['ask'] } }[Question]

type TabMessage =
  /** Something has happened to messages or groups: it stands in the database. */
  | 'news'
  /** What nobody keeps: the connection has changed, somebody is writing or has read. */
  | { event: ImEvent }
  | { state: SessionState }
  | { request: string; order: SessionRequest }
  | { answerTo: string; answer: unknown }
  | { answerTo: string; error: { code: number; description: string } }
  /** A tab has just come and wants to know the state. */
  | 'hello'
  /** There is something in the outbox. */
  | 'flush'

export interface ImEnvironment {
  openSocket(): WebSocket
  /** To the other tabs of this browser. */
  openChannel(name: string): BroadcastChannel
  deviceName(): Promise<string>
  /** Missing where the page was not loaded safely; each tab is on its own there. */
  locks: Pick<LockManager, 'request'> | undefined
  /** Starts the app anew. */
  reload(): void
}

/** In milliseconds. When the phone stops the app before it has written down what comes of an event, it is told again. */
const saveDelay = 300

/** A tab that has the session may be gone; the next one is asked again until then. */
const leaderTimeout = 15_000

/**
 * The browser's one session, as each of its tabs sees it. The tab that is looked at keeps the session itself: others
 * are slowed down or put to sleep by the phone.
 */
export class SharedSession {
  state: SessionState = { isConnected: false, clockOffset: 0 }
  private readonly channel: BroadcastChannel
  private readonly requests = new Map<string, { order: SessionRequest; settle(note: TabMessage): void }>()
  private session: ImSession | undefined
  private lockRequest: AbortController | undefined
  private isClosed = false
  /** The number of the last event that this tab has passed on to its app. */
  private lastEmittedEvent = 0
  /** Of the last one that the app has heard. */
  private lastDeliveredEvent = 0
  private saveTimer: ReturnType<typeof setTimeout> | undefined
  private readingEvents: Promise<void>

  constructor(
    private readonly store: ImStore,
    private readonly loginStore: LoginStore,
    private readonly environment: ImEnvironment,
    /** Those with a number want to be confirmed by `noteHeard`. */
    private readonly onEvent: (event: ImEvent, number?: number) => void,
  ) {
    // What happened before is in the database, where the app is about to read it.
    this.readingEvents = store.lastDeliveredEvent().then((number) => {
      this.lastEmittedEvent = number
      store.setLastDeliveredEvent(number).catch(() => {})
    })
    this.channel = environment.openChannel(`zorvi-im-${store.userId}`)
    this.channel.onmessage = ({ data }) => this.handleTabMessage(data)
    this.channel.postMessage('hello')
    this.requestLeadership(isPageVisible())
  }

  checkConnection(): void {
    if (this.session) this.session.checkConnection()
    else if (isPageVisible()) this.requestLeadership(true)
  }

  /** The network is gone: another connection is tried for, as the service may be reached without one. */
  dropConnection(): void {
    this.session?.dropConnection()
  }

  ask<Q extends Question>(question: Q, ask: Questions[Q]['ask']): Promise<Questions[Q]['answer']> {
    return this.sendRequest({ question, ask } as SessionRequest) as Promise<Questions[Q]['answer']>
  }

  async runCommand(order: keyof SessionCommands): Promise<void> {
    await this.sendRequest({ order })
  }

  flushOutbox(): void {
    // What somebody has just written or read stands in the database, and waits there until they are back.
    if (this.isClosed) return
    if (this.session) this.session.flushOutbox()
    else this.channel.postMessage('flush')
  }

  /** Something has happened to messages or groups; it stands in the database. */
  announceChanges(): void {
    if (this.isClosed) return
    this.channel.postMessage('news')
    this.emitNewEvents()
  }

  /** The app has been told of the event with this number. */
  markDelivered(number: number): void {
    this.lastDeliveredEvent = number
    this.saveTimer ??= setTimeout(() => {
      this.saveTimer = undefined
      this.store.setLastDeliveredEvent(number).catch(() => {})
      if (this.lastDeliveredEvent > number) this.markDelivered(this.lastDeliveredEvent)
    }, saveDelay)
  }

  close(): void {
    this.isClosed = true
    clearTimeout(this.saveTimer)
    this.lockRequest?.abort()
    this.session?.stop()
    this.session = undefined
    this.releaseLock()
    this.channel.close()
  }

  private releaseLock = () => {}

  /** Takes the session as soon as it is free, or at once from the tab that has it. */
  private requestLeadership(atOnce: boolean): void {
    const { locks } = this.environment
    if (!locks) {
      void this.startSession()
      return
    }
    this.lockRequest?.abort()
    const queue = new AbortController()
    this.lockRequest = queue
    const options = atOnce ? { steal: true } : { signal: queue.signal }
    locks
      .request(`zorvi-im-${this.store.userId}`, options, () => this.startSession())
      .catch(({ name }: Error) => {
        // Taken by another tab, unless this one has asked anew itself.
        if (this.isClosed || queue !== this.lockRequest) return
        this.session?.stop()
        this.session = undefined
        // A page that is being left gets no lock. Should it come back, `wake` asks again.
        if (name !== 'InvalidStateError') this.requestLeadership(false)
      })
  }

  private async startSession(): Promise<void> {
    if (this.isClosed) return
    // This tab may have asked twice, as when the network and the screen come back at once.
    this.session?.stop()
    this.session = new ImSession(this.store, this.loginStore, {
      ...this.environment,
      onState: (state) => {
        this.setState(state)
        this.channel.postMessage({ state })
      },
      onEvent: (event) => {
        if (this.isClosed) return
        this.onEvent(event)
        if (event.kind !== 'push') this.channel.postMessage({ event })
      },
      onChanges: () => this.announceChanges(),
    })
    this.emitNewEvents()
    this.state = { ...this.state, isConnected: false }
    const orders = [...this.requests]
    if (!orders.some(([, { order }]) => 'order' in order)) void this.session.connectInBackground()
    for (const [id, { order }] of orders) void this.handleRequest(id, order)
    return new Promise((resolve) => {
      this.releaseLock = resolve
    })
  }

  private setState(state: SessionState): void {
    this.state = state
    serverClock.offsetMs = state.clockOffset
  }

  /** Tells the app what has happened since the last time, whichever tab has taken it in. */
  private emitNewEvents(): void {
    this.readingEvents = this.readingEvents
      .then(async () => {
        const events = await this.store.eventsAfter(this.lastEmittedEvent)
        if (this.isClosed) return
        // This tab was asleep for so long that what it has missed is forgotten.
        if (events[0] && events[0].number > this.lastEmittedEvent + 1) return this.environment.reload()
        for (const { number, event } of events) {
          this.lastEmittedEvent = number
          this.onEvent(event, number)
        }
      })
      .catch((error) => console.error('What has happened could not be read:', error))
  }

  private sendRequest(order: SessionRequest): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (this.isClosed) return reject(createImError('unreachable'))
      const id = crypto.randomUUID()
      const settle = (note: TabMessage) => {
        clearTimeout(timer)
        this.requests.delete(id)
        if (typeof note === 'object' && 'answer' in note) resolve(note.answer)
        else if (typeof note === 'object' && 'error' in note) {
          reject(new ImError(note.error.code, note.error.description))
        }
      }
      const giveUp = () => settle({ answerTo: id, error: serializeError(createImError('unreachable')) })
      // What the service answers here may be long, and the line slow: its connection knows when it is lost.
      const timer = this.session && 'question' in order ? undefined : setTimeout(giveUp, leaderTimeout)
      this.requests.set(id, { order, settle })
      if (this.session) void this.handleRequest(id, order)
      else this.channel.postMessage({ request: id, order })
    })
  }

  private async handleRequest(id: string, order: SessionRequest): Promise<void> {
    const { session } = this
    if (!session) return
    let note: TabMessage
    try {
      note = { answerTo: id, answer: await executeRequest(session, order) }
    } catch (error) {
      note = {
        answerTo: id,
        error: serializeError(error instanceof ImError ? error : createImError('unreachable')),
      }
    }
    const own = this.requests.get(id)
    if (own) own.settle(note)
    else if (!this.isClosed) this.channel.postMessage(note)
  }

  private handleTabMessage(note: TabMessage): void {
    if (note === 'hello') {
      if (this.session) this.channel.postMessage({ state: this.state })
    } else if (note === 'flush') this.session?.flushOutbox()
    else if (note === 'news') this.emitNewEvents()
    else if ('event' in note) this.onEvent(note.event)
    else if ('state' in note) {
      // Of a connection that this tab has taken over.
      if (this.session) return
      this.setState(note.state)
      // The tab that had the session before may not have told of all that it took in.
      this.emitNewEvents()
      // Whoever was asked before may be gone.
      if (note.state.isConnected) {
        for (const [request, { order }] of this.requests) this.channel.postMessage({ request, order })
      }
    } else if ('request' in note) void this.handleRequest(note.request, note.order)
    else this.requests.get(note.answerTo)?.settle(note)
  }
}

async function executeRequest(session: ImSession, order: SessionRequest): Promise<unknown> {
  if ('question' in order) {
    return order.question === 'history'
      ? session.fetchHistory(order.ask)
      : session.ask(order.question, order.ask)
  }
  return order.order === 'logIn' ? session.connect() : session.logOut()
}

const serializeError = ({ code, description }: ImError) => ({ code, description })

export const isPageVisible = () => typeof document === 'undefined' || document.visibilityState === 'visible'
