import { serviceClock } from '../serviceClock'
import { ImError } from './ImClient'
import type { ImEvent } from './ImEvent'
import { ImSession, type SessionState } from './ImSession'
import type { ImStore } from './ImStore'
import type { LoginKeeper } from './LoginKeeper'
import { type Question, type Questions, refusal } from './protocol'

/** What a tab asks of the tab that has the session, besides the service's own questions. */
interface Orders {
  /** With the login that the tab has just saved. */
  logIn: Record<string, never>
  logOut: Record<string, never>
}

type Order =
  { order: keyof Orders } | { [Q in Question]: { question: Q; ask: Questions[Q]['ask'] } }[Question]

type Note =
  /** Something has happened to messages or groups: it stands in the database. */
  | 'news'
  /** What nobody keeps: the connection has changed, somebody is writing or has read. */
  | { event: ImEvent }
  | { state: SessionState }
  | { request: string; order: Order }
  | { answerTo: string; answer: unknown }
  | { answerTo: string; error: { code: number; description: string } }
  /** A tab has just come and wants to know the state. */
  | 'hello'
  /** There is something in the outbox. */
  | 'flush'

export interface Surroundings {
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
const timeToWrite = 300

/** A tab that has the session may be gone; the next one is asked again until then. */
const patience = 15_000

/**
 * The browser's one session, as each of its tabs sees it. The tab that is looked at keeps the session itself: others
 * are slowed down or put to sleep by the phone.
 */
export class SharedSession {
  state: SessionState = { isConnected: false, clockOffset: 0 }
  private readonly channel: BroadcastChannel
  private readonly requests = new Map<string, { order: Order; settle(note: Note): void }>()
  private session: ImSession | undefined
  private queue: AbortController | undefined
  private isClosed = false
  /** The number of the last event that this tab has passed on to its app. */
  private passedOn = 0
  /** Of the last one that the app has heard. */
  private heard = 0
  private noting: ReturnType<typeof setTimeout> | undefined
  private reading: Promise<void>

  constructor(
    private readonly store: ImStore,
    private readonly logins: LoginKeeper,
    private readonly surroundings: Surroundings,
    /** Those with a number want to be confirmed by `noteHeard`. */
    private readonly onEvent: (event: ImEvent, number?: number) => void,
  ) {
    // What happened before is in the database, where the app is about to read it.
    this.reading = store.lastHeard().then((number) => {
      this.passedOn = number
      store.setLastHeard(number).catch(() => {})
    })
    this.channel = surroundings.openChannel(`zorvi-im-${store.userId}`)
    this.channel.onmessage = ({ data }) => this.hear(data)
    this.channel.postMessage('hello')
    this.lead(isVisible())
  }

  wake(): void {
    if (this.session) this.session.wake()
    else if (isVisible()) this.lead(true)
  }

  /** The network is gone: another connection is tried for, as the service may be reached without one. */
  drop(): void {
    this.session?.drop()
  }

  ask<Q extends Question>(question: Q, ask: Questions[Q]['ask']): Promise<Questions[Q]['answer']> {
    return this.request({ question, ask } as Order) as Promise<Questions[Q]['answer']>
  }

  async order(order: keyof Orders): Promise<void> {
    await this.request({ order })
  }

  flush(): void {
    // What somebody has just written or read stands in the database, and waits there until they are back.
    if (this.isClosed) return
    if (this.session) this.session.flush()
    else this.channel.postMessage('flush')
  }

  /** Something has happened to messages or groups; it stands in the database. */
  noteNews(): void {
    if (this.isClosed) return
    this.channel.postMessage('news')
    this.readOn()
  }

  /** The app has been told of the event with this number. */
  noteHeard(number: number): void {
    this.heard = number
    this.noting ??= setTimeout(() => {
      this.noting = undefined
      this.store.setLastHeard(number).catch(() => {})
      if (this.heard > number) this.noteHeard(this.heard)
    }, timeToWrite)
  }

  close(): void {
    this.isClosed = true
    clearTimeout(this.noting)
    this.queue?.abort()
    this.session?.stop()
    this.session = undefined
    this.release()
    this.channel.close()
  }

  private release = () => {}

  /** Takes the session as soon as it is free, or at once from the tab that has it. */
  private lead(atOnce: boolean): void {
    const { locks } = this.surroundings
    if (!locks) {
      void this.begin()
      return
    }
    this.queue?.abort()
    const queue = new AbortController()
    this.queue = queue
    const options = atOnce ? { steal: true } : { signal: queue.signal }
    locks
      .request(`zorvi-im-${this.store.userId}`, options, () => this.begin())
      .catch(({ name }: Error) => {
        // Taken by another tab, unless this one has asked anew itself.
        if (this.isClosed || queue !== this.queue) return
        this.session?.stop()
        this.session = undefined
        // A page that is being left gets no lock. Should it come back, `wake` asks again.
        if (name !== 'InvalidStateError') this.lead(false)
      })
  }

  private async begin(): Promise<void> {
    if (this.isClosed) return
    // This tab may have asked twice, as when the network and the screen come back at once.
    this.session?.stop()
    this.session = new ImSession(this.store, this.logins, {
      ...this.surroundings,
      onState: (state) => {
        this.take(state)
        this.channel.postMessage({ state })
      },
      onEvent: (event) => {
        if (this.isClosed) return
        this.onEvent(event)
        if (event.kind !== 'push') this.channel.postMessage({ event })
      },
      onNews: () => this.noteNews(),
    })
    this.readOn()
    this.state = { ...this.state, isConnected: false }
    const orders = [...this.requests]
    if (!orders.some(([, { order }]) => 'order' in order)) void this.session.resume()
    for (const [id, { order }] of orders) void this.answer(id, order)
    return new Promise((resolve) => {
      this.release = resolve
    })
  }

  private take(state: SessionState): void {
    this.state = state
    serviceClock.ahead = state.clockOffset
  }

  /** Tells the app what has happened since the last time, whichever tab has taken it in. */
  private readOn(): void {
    this.reading = this.reading
      .then(async () => {
        const events = await this.store.eventsAfter(this.passedOn)
        if (this.isClosed) return
        // This tab was asleep for so long that what it has missed is forgotten.
        if (events[0] && events[0].number > this.passedOn + 1) return this.surroundings.reload()
        for (const { number, event } of events) {
          this.passedOn = number
          this.onEvent(event, number)
        }
      })
      .catch((error) => console.error('What has happened could not be read:', error))
  }

  private request(order: Order): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (this.isClosed) return reject(refusal('unreachable'))
      const id = crypto.randomUUID()
      const settle = (note: Note) => {
        clearTimeout(timer)
        this.requests.delete(id)
        if (typeof note === 'object' && 'answer' in note) resolve(note.answer)
        else if (typeof note === 'object' && 'error' in note) {
          reject(new ImError(note.error.code, note.error.description))
        }
      }
      const giveUp = () => settle({ answerTo: id, error: plain(refusal('unreachable')) })
      // What the service answers here may be long, and the line slow: its connection knows when it is lost.
      const timer = this.session && 'question' in order ? undefined : setTimeout(giveUp, patience)
      this.requests.set(id, { order, settle })
      if (this.session) void this.answer(id, order)
      else this.channel.postMessage({ request: id, order })
    })
  }

  private async answer(id: string, order: Order): Promise<void> {
    const { session } = this
    if (!session) return
    let note: Note
    try {
      note = { answerTo: id, answer: await carryOut(session, order) }
    } catch (error) {
      note = { answerTo: id, error: plain(error instanceof ImError ? error : refusal('unreachable')) }
    }
    const own = this.requests.get(id)
    if (own) own.settle(note)
    else if (!this.isClosed) this.channel.postMessage(note)
  }

  private hear(note: Note): void {
    if (note === 'hello') {
      if (this.session) this.channel.postMessage({ state: this.state })
    } else if (note === 'flush') this.session?.flush()
    else if (note === 'news') this.readOn()
    else if ('event' in note) this.onEvent(note.event)
    else if ('state' in note) {
      // Of a connection that this tab has taken over.
      if (this.session) return
      this.take(note.state)
      // The tab that had the session before may not have told of all that it took in.
      this.readOn()
      // Whoever was asked before may be gone.
      if (note.state.isConnected) {
        for (const [request, { order }] of this.requests) this.channel.postMessage({ request, order })
      }
    } else if ('request' in note) void this.answer(note.request, note.order)
    else this.requests.get(note.answerTo)?.settle(note)
  }
}

async function carryOut(session: ImSession, order: Order): Promise<unknown> {
  if ('question' in order) {
    return order.question === 'history' ? session.history(order.ask) : session.ask(order.question, order.ask)
  }
  return order.order === 'logIn' ? session.connect() : session.logOut()
}

const plain = ({ code, description }: ImError) => ({ code, description })

export const isVisible = () => typeof document === 'undefined' || document.visibilityState === 'visible'
