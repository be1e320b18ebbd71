import { serverClock } from '../serverClock'
import { ImError } from './ImClient'
import type { ImEvent } from './ImEvent'
import { ImSession, type SessionState } from './ImSession'
import type { ImStore } from './ImStore'
import type { LoginStore } from './LoginStore'
import { createImError, type ServiceRequestName, type ServiceRequests } from './protocol'

/** Commands to the tab that has the session, in addition to requests for the service. */
interface SessionCommands {
  /** Uses the login that the tab has just saved. */
  logIn: Record<string, never>
  logOut: Record<string, never>
}

type SessionRequest =
  | { order: keyof SessionCommands }
  | { [Q in ServiceRequestName]: { question: Q; ask: ServiceRequests[Q]['ask'] } }[ServiceRequestName]

type TabMessage =
  /** Messages or groups have changed. The events are in the database. */
  | 'news'
  /** An event that isn't stored: connection changes, typing indicators, read receipts. */
  | { event: ImEvent }
  | { state: SessionState }
  | { request: string; order: SessionRequest }
  | { answerTo: string; answer: unknown }
  | { answerTo: string; error: { code: number; description: string } }
  /** A new or resumed tab asks for the state. */
  | 'hello'
  /** The outbox has new messages or marks. */
  | 'flush'

export interface ImEnvironment {
  openSocket(): WebSocket
  /** Opens a channel to the other tabs of this browser. */
  openChannel(name: string): BroadcastChannel
  deviceName(): Promise<string>
  /** Undefined outside of secure contexts, where each tab has its own session. */
  locks: Pick<LockManager, 'request'> | undefined
  reload(): void
}

/** Gives the app time to save the effects of an event. If it is killed before that, the event is delivered again. */
const saveDelay = 300

/** Timeout for requests to the leader. If that tab closes, the next leader gets them again. */
const leaderTimeout = 15_000

/**
 * The browser's session with the messaging service, shared by its tabs. Leader election with Web Locks: the visible tab
 * takes the session, because phones throttle and freeze the others.
 */
export class SharedSession {
  state: SessionState = { isConnected: false, clockOffset: 0 }
  private readonly channel: BroadcastChannel
  /** Requests of this tab that have no reply yet, by id. */
  private readonly pendingRequests = new Map<
    string,
    { request: SessionRequest; settle(reply: TabMessage): void }
  >()
  private session: ImSession | undefined
  private lockRequest: AbortController | undefined
  private isClosed = false
  /** Number of the last event that was passed to `onEvent`. */
  private lastEmittedEvent = 0
  /** Number of the last event that the app's handlers have received. */
  private lastDeliveredEvent = 0
  private saveTimer: ReturnType<typeof setTimeout> | undefined
  private readingEvents: Promise<void>
  private isFrozen = false

  constructor(
    private readonly store: ImStore,
    private readonly loginStore: LoginStore,
    private readonly environment: ImEnvironment,
    /** Events with a number have to be confirmed with `markDelivered`. */
    private readonly onEvent: (event: ImEvent, number?: number) => void,
  ) {
    // Continue after the last delivered event. The app reads the effects of earlier ones from the database when it
    // starts.
    this.readingEvents = store.lastDeliveredEvent().then((number) => {
      this.lastEmittedEvent = number
      store.setLastDeliveredEvent(number).catch(() => {})
    })
    this.channel = environment.openChannel(`zorvi-im-${store.userId}`)
    this.channel.onmessage = ({ data }) => this.handleTabMessage(data)
    this.channel.postMessage('hello')
    this.requestLeadership({ shouldSteal: isPageVisible() })
  }

  pingOrReconnect(): void {
    if (this.session) this.session.pingOrReconnect()
    else if (isPageVisible()) this.requestLeadership({ shouldSteal: true })
  }

  /**
   * Called when the browser freezes this tab. Ignores messages by other tabs until it resumes, because they would start
   * database transactions, which never finish in a frozen tab and block the others.
   */
  freeze(): void {
    this.isFrozen = true
    // Otherwise, the service would take the user for online. Keep the lock, because another tab in the background would
    // start to sync, and might freeze in the middle of a transaction.
    this.stopSession()
  }

  resume(): void {
    this.isFrozen = false
    this.releaseLock()
    // Another tab may have lost the connection in the meantime.
    this.state = { ...this.state, isConnected: false }
    this.onEvent({ kind: 'connection', name: 'disconnected', args: [] })
    this.channel.postMessage('hello')
    this.emitNewEvents()
    this.requestLeadership({ shouldSteal: isPageVisible() })
  }

  /** Called when the network is lost. Tries to reconnect anyway, because the service may still be reachable. */
  dropConnection(): void {
    this.session?.dropConnection()
  }

  ask<Q extends ServiceRequestName>(
    question: Q,
    ask: ServiceRequests[Q]['ask'],
  ): Promise<ServiceRequests[Q]['answer']> {
    return this.sendRequest({ question, ask } as SessionRequest) as Promise<ServiceRequests[Q]['answer']>
  }

  async runCommand(command: keyof SessionCommands): Promise<void> {
    await this.sendRequest({ order: command })
  }

  flushOutbox(): void {
    // After a sign-out, new messages and marks stay in the database until the user is back.
    if (this.isClosed) return
    if (this.session) this.session.flushOutbox()
    else this.channel.postMessage('flush')
  }

  /** Tells all tabs that messages or groups have changed in the database. */
  announceChanges(): void {
    if (this.isClosed) return
    this.channel.postMessage('news')
    this.emitNewEvents()
  }

  /** Called when the app's handlers have received the event with this number. */
  markDelivered(number: number): void {
    this.lastDeliveredEvent = number
    this.saveTimer ??= setTimeout(() => {
      this.saveTimer = undefined
      this.store.setLastDeliveredEvent(number).catch(() => {})
      // Later events get the full delay, too.
      if (this.lastDeliveredEvent > number) this.markDelivered(this.lastDeliveredEvent)
    }, saveDelay)
  }

  close(): void {
    this.isClosed = true
    clearTimeout(this.saveTimer)
    this.stopSession()
    this.releaseLock()
    this.channel.close()
  }

  private releaseLock = () => {}

  /** Stops the session, or the request for it. */
  private stopSession(): void {
    this.lockRequest?.abort()
    this.lockRequest = undefined
    this.session?.stop()
    this.session = undefined
  }

  /** Takes the session as soon as it is free, or steals it from the current leader immediately. */
  private requestLeadership({ shouldSteal }: { shouldSteal: boolean }): void {
    const { locks } = this.environment
    if (!locks) {
      void this.startSession()
      return
    }
    this.lockRequest?.abort()
    const lockRequest = new AbortController()
    this.lockRequest = lockRequest
    const options = shouldSteal ? { steal: true } : { signal: lockRequest.signal }
    locks
      .request(`zorvi-im-${this.store.userId}`, options, () => this.startSession())
      .catch(({ name }: Error) => {
        // Another tab has stolen the lock, unless this tab has requested it a second time.
        if (this.isClosed || lockRequest !== this.lockRequest) return
        this.stopSession()
        // A page that is being left gets no lock. If it is shown again, `pingOrReconnect` requests the lock.
        if (name !== 'InvalidStateError') this.requestLeadership({ shouldSteal: false })
      })
  }

  /** Starts the session, and holds the lock until `releaseLock`. */
  private async startSession(): Promise<void> {
    if (this.isClosed) return
    // This tab may have requested the lock twice, for example when it becomes visible and online at the same time.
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
    const requests = [...this.pendingRequests]
    // Commands log in or out themselves.
    const hasCommand = requests.some(([, { request }]) => 'order' in request)
    if (!hasCommand) void this.session.connectInBackground()
    for (const [id, { request }] of requests) void this.handleRequest(id, request)
    return new Promise((resolve) => {
      this.releaseLock = resolve
    })
  }

  private setState(state: SessionState): void {
    this.state = state
    serverClock.offsetMs = state.clockOffset
  }

  /** Emits all events that were stored since the last time, no matter by which tab. */
  private emitNewEvents(): void {
    this.readingEvents = this.readingEvents
      .then(async () => {
        const events = await this.store.eventsAfter(this.lastEmittedEvent)
        if (this.isClosed) return
        // This tab was frozen for so long that events it has missed are already deleted.
        const hasMissedEvents = events[0] && events[0].number > this.lastEmittedEvent + 1
        if (hasMissedEvents) return this.environment.reload()
        for (const { number, event } of events) {
          this.lastEmittedEvent = number
          this.onEvent(event, number)
        }
      })
      .catch((error) => console.error('New events could not be read:', error))
  }

  private sendRequest(request: SessionRequest): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (this.isClosed) return reject(createImError('unreachable'))
      const id = crypto.randomUUID()
      const settle = (reply: TabMessage) => {
        clearTimeout(timer)
        this.pendingRequests.delete(id)
        if (typeof reply === 'object' && 'answer' in reply) resolve(reply.answer)
        else if (typeof reply === 'object' && 'error' in reply) {
          reject(new ImError(reply.error.code, reply.error.description))
        }
      }
      const rejectAsUnreachable = () =>
        settle({ answerTo: id, error: serializeError(createImError('unreachable')) })
      // In the leader, the connection has its own timeouts, which allow for long responses on a slow network.
      const isTimedByConnection = this.session && 'question' in request
      const timer = isTimedByConnection ? undefined : setTimeout(rejectAsUnreachable, leaderTimeout)
      this.pendingRequests.set(id, { request, settle })
      if (this.session) void this.handleRequest(id, request)
      else this.channel.postMessage({ request: id, order: request })
    })
  }

  /** Executes a request of this or another tab, and replies. Does nothing if another tab has the session. */
  private async handleRequest(id: string, request: SessionRequest): Promise<void> {
    const { session } = this
    if (!session) return
    let reply: TabMessage
    try {
      reply = { answerTo: id, answer: await executeRequest(session, request) }
    } catch (error) {
      reply = {
        answerTo: id,
        error: serializeError(error instanceof ImError ? error : createImError('unreachable')),
      }
    }
    const ownRequest = this.pendingRequests.get(id)
    if (ownRequest) ownRequest.settle(reply)
    else if (!this.isClosed) this.channel.postMessage(reply)
  }

  private handleTabMessage(message: TabMessage): void {
    if (this.isFrozen) return
    if (message === 'hello') {
      if (this.session) this.channel.postMessage({ state: this.state })
    } else if (message === 'flush') this.session?.flushOutbox()
    else if (message === 'news') this.emitNewEvents()
    else if ('event' in message) this.onEvent(message.event)
    else if ('state' in message) {
      // Outdated: this tab has taken over the session.
      if (this.session) return
      this.setState(message.state)
      // The previous leader may have stored events without announcing them.
      this.emitNewEvents()
      // The leader that got these requests may be gone, so send them again.
      if (message.state.isConnected) {
        for (const [id, { request }] of this.pendingRequests)
          this.channel.postMessage({ request: id, order: request })
      }
    } else if ('request' in message) void this.handleRequest(message.request, message.order)
    else this.pendingRequests.get(message.answerTo)?.settle(message)
  }
}

async function executeRequest(session: ImSession, request: SessionRequest): Promise<unknown> {
  if ('question' in request) {
    return request.question === 'history'
      ? session.fetchHistory(request.ask)
      : session.ask(request.question, request.ask)
  }
  return request.order === 'logIn' ? session.connect() : session.logOut()
}

const serializeError = ({ code, description }: ImError) => ({ code, description })

export const isPageVisible = () => typeof document === 'undefined' || document.visibilityState === 'visible'
