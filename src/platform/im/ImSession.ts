import { within } from '../within'
import { ImError, ImErrorCode } from './ImClient'
import { ImConnection, type Patience } from './ImConnection'
import type { ImEvent } from './ImEvent'
import type { ImStore } from './ImStore'
import type { ImLogin, LoginKeeper } from './LoginKeeper'
import { type Change, type FromService, type Question, type Questions, refusal } from './protocol'
import { toMessage } from './records'

/** Written at once: enough to be quick, few enough to leave the screen its time. */
const batchSize = 100
const shortestWait = 300
const longestWait = 30_000
const shortestPatience: Patience = { opening: 10_000, answers: 10_000 }
/** On a slow line, one very long message needs more than a minute. */
const longestPatience: Patience = { opening: 30_000, answers: 90_000 }
/** Nobody who signs out has to wait for a service that is out of reach. */
const farewell = 1500
/** Clocks that differ by less show the same: what is left comes from the line. */
const second = 1000

export interface SessionState {
  isConnected: boolean
  /** What the service's clock is ahead of this device's, in milliseconds. */
  clockOffset: number
}

interface Surroundings {
  openSocket(): WebSocket
  deviceName(): Promise<string>
  onState(state: SessionState): void
  onEvent(event: ImEvent): void
  /** Something has happened to messages or groups; it stands in the database. */
  onNews(): void
}

/**
 * Keeps this browser's session with the messaging service: connects and connects again, takes in what happened since
 * the last time, and sends what waits in the outbox.
 */
export class ImSession {
  private connection: ImConnection | undefined
  private state: SessionState = { isConnected: false, clockOffset: 0 }
  private isStopped = false
  private attempt: Promise<void> | undefined
  private attempts = 0
  private retry: ReturnType<typeof setTimeout> | undefined
  private wait = shortestWait
  private readonly patience = { ...shortestPatience }
  /** How often in a row the database has failed. */
  private failures = 0
  /** What has come and is not written yet, in its order. */
  private news: Change[] = []
  private taking: Promise<void> | undefined
  private caughtUp = Promise.resolve()
  /** Given to the current connection. */
  private readonly sending = new Set<string>()

  constructor(
    private readonly store: ImStore,
    private readonly logins: LoginKeeper,
    private readonly surroundings: Surroundings,
  ) {}

  /** Rejects when this attempt fails. Unless the service has refused, others follow. */
  async connect(): Promise<void> {
    if (this.state.isConnected || this.isStopped) return
    const attempt = this.tryToConnect()
    this.attempt = attempt
    try {
      await attempt
    } finally {
      if (this.attempt === attempt) this.attempt = undefined
    }
  }

  /** Connects without anybody waiting for it, unless that is being tried already. */
  async resume(): Promise<void> {
    if (this.attempt) return
    try {
      await this.connect()
    } catch (error) {
      const needsNewToken = error instanceof ImError && tokenErrors.includes(error.code)
      if (needsNewToken) this.tell({ kind: 'connection', name: 'tokenDidExpire', args: [] })
    }
  }

  /** To be called when the network or the screen has come back, or somebody wants to send. */
  wake(): void {
    this.wait = shortestWait
    this.patience.answers = shortestPatience.answers
    if (this.state.isConnected) this.connection?.check()
    else void this.resume()
  }

  /** Nothing goes out over the current connection any more; the next one is tried for at once. */
  drop(): void {
    this.wait = shortestWait
    this.connection?.close()
  }

  async ask<Q extends Question>(question: Q, ask: Questions[Q]['ask']): Promise<Questions[Q]['answer']> {
    if (!this.connection || !this.state.isConnected) throw refusal('unreachable')
    return this.connection.ask(question, ask)
  }

  /** Kept here and at once, whichever tab has asked: what changes in it next must find it. */
  async history(ask: Questions['history']['ask']): Promise<Questions['history']['answer']> {
    // To who has just come into a group, nobody announces what was said there before: it must not count as news to come.
    const isNew = !(await this.store.conversation(ask.groupId)).group
    if (isNew) await this.caughtUp.then(() => this.takeNews()).catch(() => {})
    const page = await this.ask('history', ask)
    await this.store.addHistory(ask.groupId, page.messages, ask.before).catch((error) => {
      // Whoever looks at it sees it all the same.
      console.error('Earlier messages could not be kept:', error)
    })
    this.surroundings.onNews()
    return page
  }

  async logOut(): Promise<void> {
    const heard = this.ask('logout', {}).catch(() => {})
    await within(farewell, heard)
    await this.logins.forget()
    this.end()
  }

  /** For good and without a word: another tab has taken over. */
  stop(): void {
    this.isStopped = true
    this.attempts++
    this.end()
  }

  /** Sends what waits: messages, and marks that the service doesn't have yet. */
  flush(): void {
    const { connection } = this
    if (!connection || !this.state.isConnected) this.wake()
    else this.sendWaiting(connection).catch((error) => this.startOver(connection, error))
  }

  private async sendWaiting(connection: ImConnection): Promise<void> {
    for (const { id, groupId, event, params } of await this.store.outbox()) {
      if (connection !== this.connection) return
      if (this.sending.has(id)) continue
      this.sending.add(id)
      void this.send(connection, { id, groupId, event, params })
    }
    for (const record of await this.store.untold()) {
      const { id: groupId, isPinned, readUpTo } = record
      try {
        await connection.ask('mark', { groupId, isPinned, readUpTo })
      } catch (error) {
        if (!isFinal(error)) return
      }
      await this.store.markTold(record)
    }
  }

  private async tryToConnect(): Promise<void> {
    const attempt = ++this.attempts
    const login = await this.logins.load()
    if (login?.userId !== this.store.userId) throw refusal('notLoggedIn')
    // Stopped, or another one has begun meanwhile with a newer login.
    if (attempt !== this.attempts) throw refusal('unreachable')
    this.end()
    const connection: ImConnection = new ImConnection(
      this.surroundings.openSocket(),
      { ...this.patience },
      (told) => {
        if (connection === this.connection) this.hear(told)
      },
      (late) => {
        if (late) this.patience[late] = Math.min(this.patience[late] * 3, longestPatience[late])
        if (connection === this.connection) this.lose()
      },
      (time) => {
        const clockOffset = time - Date.now()
        const isSet = Math.abs(clockOffset - this.state.clockOffset) > second
        if (isSet && connection === this.connection) this.setState({ ...this.state, clockOffset })
      },
    )
    this.connection = connection
    try {
      await this.logIn(connection, login)
    } catch (error) {
      if (connection === this.connection) this.giveUp(error)
      throw error
    }
    this.caughtUp = this.catchUp(connection)
    this.caughtUp.catch((error) => this.startOver(connection, error))
  }

  private async logIn(connection: ImConnection, login: ImLogin): Promise<void> {
    const [deviceId, deviceName] = [await this.logins.deviceId(), await this.surroundings.deviceName()]
    const seen = await this.store.seen()
    const ask = { ...login, deviceId, deviceName, since: seen }
    const { storeId, revision, time, marks } = await connection.ask('login', ask)
    if ((await this.store.get('storeId')) !== storeId || seen > revision) {
      await this.begin(connection, revision)
      await this.store.set('storeId', storeId)
    } else await this.store.takeMarks(marks)
    if (connection !== this.connection) throw refusal('unreachable')
    this.patience.opening = shortestPatience.opening
    this.sending.clear()
    this.setState({ isConnected: true, clockOffset: time - Date.now() })
    this.tell({ kind: 'connection', name: 'connected', args: [] })
  }

  /** The first time on this device: the conversations as they are now; their history comes when it is looked at. */
  private async begin(connection: ImConnection, revision: number): Promise<void> {
    const conversations = []
    let cursor = ''
    do {
      const page = await connection.ask('conversations', {
        at: revision,
        cursor,
        limit: 200,
        isPinnedOnly: false,
      })
      conversations.push(...page.conversations)
      cursor = page.cursor
    } while (cursor)
    await this.store.begin(conversations, revision)
  }

  private async catchUp(connection: ImConnection): Promise<void> {
    this.flush()
    /** What happens from now on is told right after the last page: each has to join the news the moment it comes. */
    const fetch = async (since: number): Promise<Questions['changes']['answer']> => {
      const page = await connection.ask('changes', { since })
      if (connection === this.connection) this.news.push(...page.changes)
      return page
    }
    let next = fetch(await this.store.seen())
    for (let isComplete = false; !isComplete; ) {
      const page = await next
      if (connection !== this.connection) return
      isComplete = page.isComplete
      if (!isComplete) {
        // It comes while this one is written, and may fail before anybody looks at it.
        next = fetch(page.until)
        next.catch(() => {})
      }
      await this.takeNews()
      // Whatever else happened was not for this user. A full phone can't note that, and is told again the next time.
      if (isComplete) await this.takeBatch([], page.until).catch(() => {})
    }
    this.failures = 0
  }

  private async send(connection: ImConnection, message: Questions['send']['ask']): Promise<void> {
    try {
      const { known } = await connection.ask('send', message)
      if (known) {
        // It may be among what is still to come, unless that was before the user was in the group anew.
        // Should that fail, the service has taken this message all the same.
        await this.caughtUp.catch(() => {})
        await this.store.settle(known)
      }
    } catch (error) {
      if (!isFinal(error)) return
      await this.store.refuse(message.id, error)
    }
    this.surroundings.onNews()
  }

  private hear(told: Extract<FromService, { tell: string }>): void {
    if (told.tell === 'changes') {
      const { connection } = this
      this.news.push(...told.changes)
      this.takeNews().catch((error) => this.startOver(connection, error))
    } else if (told.tell === 'signal') {
      const message = toMessage({ ...told.message, status: 'success' }, this.store.userId, 0)
      this.tell({ kind: 'chat', name: 'messagesReceived', args: [[message]] })
    } else if (told.tell === 'read') {
      const receipt = { conversationId: told.groupId, userId: told.userId }
      this.tell({ kind: 'chat', name: 'groupMessagesRead', args: [[receipt]] })
    } else if (told.tell === 'push') {
      this.tell({ kind: 'push', name: 'received', args: [told.message] })
    } else if (told.tell === 'kicked') {
      this.tell({ kind: 'connection', name: 'loggedInOnOtherDevice', args: [told.deviceName] })
      this.leave('kickedByOtherDevice')
    } else if (told.tell === 'removed') this.leave('removedFromServer')
    else this.tell({ kind: 'connection', name: told.tell, args: [] })
  }

  /** One batch after the other, whoever brought it. */
  private async takeNews(): Promise<void> {
    if (this.news.length > 0) this.taking ??= this.takeAll()
    await this.taking
  }

  private async takeAll(): Promise<void> {
    try {
      while (this.news.length > 0) await this.takeBatch(this.news.splice(0, batchSize))
    } catch (error) {
      // Taking in what follows would leave a gap; it is asked for again.
      this.news = []
      throw error
    } finally {
      this.taking = undefined
    }
  }

  private async takeBatch(changes: Change[], until?: number): Promise<void> {
    const strangers = await this.store.apply(changes, until)
    // Not at the login: a phone that is full would log in again and again.
    this.wait = shortestWait
    for (const groupId of strangers) {
      const group = await this.ask('group', { groupId }).catch(() => undefined)
      if (group) await this.store.setGroup(group)
    }
    this.surroundings.onNews()
  }

  private startOver(connection: ImConnection | undefined, error: unknown): void {
    if (!isUnreachable(error) && !this.isStopped) {
      console.error('The messages could not be taken in:', error)
      // Once may be chance.
      if (++this.failures > 1) this.tell({ kind: 'connection', name: 'storageFailed', args: [] })
    }
    if (connection === this.connection) connection?.close()
  }

  private giveUp(error: unknown): void {
    if (!(error instanceof ImError)) this.startOver(this.connection, error)
    else if (error.code === ImErrorCode.loggedInElsewhere) this.leave('kickedByOtherDevice')
    else this.end()
  }

  private leave(reason: 'kickedByOtherDevice' | 'removedFromServer'): void {
    this.end()
    void this.logins.forget().then(() => this.tell({ kind: 'connection', name: reason, args: [] }))
  }

  private lose(): void {
    this.end()
    if (this.isStopped) return
    this.retry = setTimeout(() => void this.tryAgain(), this.wait * (0.5 + Math.random() / 2))
    this.wait = Math.min(this.wait * 1.5, longestWait)
  }

  private async tryAgain(): Promise<void> {
    // On a slow phone, the attempt whose connection was lost may not have noticed yet.
    await this.attempt?.catch(() => {})
    await this.resume()
  }

  private end(): void {
    clearTimeout(this.retry)
    const { connection } = this
    this.connection = undefined
    connection?.close()
    if (!this.state.isConnected) return
    this.setState({ ...this.state, isConnected: false })
    this.tell({ kind: 'connection', name: 'disconnected', args: [] })
  }

  private setState(state: SessionState): void {
    this.state = state
    if (!this.isStopped) this.surroundings.onState(state)
  }

  private tell(event: ImEvent): void {
    if (!this.isStopped || event.kind !== 'connection') this.surroundings.onEvent(event)
  }
}

const tokenErrors: number[] = [ImErrorCode.tokenExpired, ImErrorCode.wrongToken]

/** The service will never take this. Whatever else it says, it may after the next login. */
const isFinal = (error: unknown): error is ImError =>
  error instanceof ImError && (error.code === ImErrorCode.refused || error.code === ImErrorCode.unknownGroup)

const isUnreachable = (error: unknown) => error instanceof ImError && error.code === ImErrorCode.unreachable
