import { withTimeout } from '../withTimeout'
import { ImError, ImErrorCode } from './ImClient'
import { type ConnectionTimeouts, ImConnection } from './ImConnection'
import type { ImEvent } from './ImEvent'
import type { ImStore } from './ImStore'
import type { ImLogin, LoginStore } from './LoginStore'
import { type Change, createImError, type FromService, type Question, type Questions } from './protocol'
import { messageFromRecord } from './records'

/** Written at once: enough to be quick, few enough to leave the screen its time. */
const batchSize = 100
const minRetryDelay = 300
const maxRetryDelay = 30_000
const minTimeouts: ConnectionTimeouts = { opening: 10_000, answers: 10_000 }
/** On a slow line, one very long message needs more than a minute. */
const maxTimeouts: ConnectionTimeouts = { opening: 30_000, answers: 90_000 }
/** Nobody who signs out has to wait for a service that is out of reach. */
const logoutTimeout = 1500
/** Clocks that differ by less show the same: what is left comes from the line. */
const minClockDriftMs = 1000

export interface SessionState {
  isConnected: boolean
  /** What the service's clock is ahead of this device's, in milliseconds. */
  clockOffset: number
}

interface SessionEnvironment {
  openSocket(): WebSocket
  deviceName(): Promise<string>
  onState(state: SessionState): void
  onEvent(event: ImEvent): void
  /** Something has happened to messages or groups; it stands in the database. */
  onChanges(): void
}

/**
 * Keeps this browser's session with the messaging service: connects and connects again, takes in what happened since
 * the last time, and sends what waits in the outbox.
 */
export class ImSession {
  private connection: ImConnection | undefined
  private state: SessionState = { isConnected: false, clockOffset: 0 }
  private isStopped = false
  private connectAttempt: Promise<void> | undefined
  private attemptCount = 0
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private retryDelay = minRetryDelay
  private readonly timeouts = { ...minTimeouts }
  /** How often in a row the database has failed. */
  private storageFailures = 0
  /** What has come and is not written yet, in its order. */
  private pendingChanges: Change[] = []
  private applyingChanges: Promise<void> | undefined
  private caughtUp = Promise.resolve()
  /** Given to the current connection. */
  private readonly sendingIds = new Set<string>()

  constructor(
    private readonly store: ImStore,
    private readonly loginStore: LoginStore,
    private readonly environment: SessionEnvironment,
  ) {}

  /** Rejects when this attempt fails. Unless the service has refused, others follow. */
  async connect(): Promise<void> {
    if (this.state.isConnected || this.isStopped) return
    const attempt = this.tryToConnect()
    this.connectAttempt = attempt
    try {
      await attempt
    } finally {
      if (this.connectAttempt === attempt) this.connectAttempt = undefined
    }
  }

  /** Connects without anybody waiting for it, unless that is being tried already. */
  async connectInBackground(): Promise<void> {
    if (this.connectAttempt) return
    try {
      await this.connect()
    } catch (error) {
      const needsNewToken = error instanceof ImError && tokenErrors.includes(error.code)
      if (needsNewToken) this.emit({ kind: 'connection', name: 'tokenDidExpire', args: [] })
    }
  }

  /** To be called when the network or the screen has come back, or somebody wants to send. */
  checkConnection(): void {
    this.retryDelay = minRetryDelay
    this.timeouts.answers = minTimeouts.answers
    if (this.state.isConnected) this.connection?.ping()
    else void this.connectInBackground()
  }

  /** Nothing goes out over the current connection any more; the next one is tried for at once. */
  dropConnection(): void {
    this.retryDelay = minRetryDelay
    this.connection?.close()
  }

  async ask<Q extends Question>(question: Q, ask: Questions[Q]['ask']): Promise<Questions[Q]['answer']> {
    if (!this.connection || !this.state.isConnected) throw createImError('unreachable')
    return this.connection.ask(question, ask)
  }

  /** Kept here and at once, whichever tab has asked: what changes in it next must find it. */
  async fetchHistory(ask: Questions['history']['ask']): Promise<Questions['history']['answer']> {
    // To who has just come into a group, nobody announces what was said there before: it must not count as news to come.
    const isNew = !(await this.store.conversation(ask.groupId)).group
    if (isNew) await this.caughtUp.then(() => this.applyPendingChanges()).catch(() => {})
    const page = await this.ask('history', ask)
    await this.store.saveHistory(ask.groupId, page.messages, ask.before).catch((error) => {
      // Whoever looks at it sees it all the same.
      console.error('Earlier messages could not be kept:', error)
    })
    this.environment.onChanges()
    return page
  }

  async logOut(): Promise<void> {
    const heard = this.ask('logout', {}).catch(() => {})
    await withTimeout(logoutTimeout, heard)
    await this.loginStore.clear()
    this.disconnect()
  }

  /** For good and without a word: another tab has taken over. */
  stop(): void {
    this.isStopped = true
    this.attemptCount++
    this.disconnect()
  }

  /** Sends what waits: messages, and marks that the service doesn't have yet. */
  flushOutbox(): void {
    const { connection } = this
    if (!connection || !this.state.isConnected) this.checkConnection()
    else this.sendOutbox(connection).catch((error) => this.reconnectAfterError(connection, error))
  }

  private async sendOutbox(connection: ImConnection): Promise<void> {
    for (const { id, groupId, event, params } of await this.store.outbox()) {
      if (connection !== this.connection) return
      if (this.sendingIds.has(id)) continue
      this.sendingIds.add(id)
      void this.send(connection, { id, groupId, event, params })
    }
    for (const record of await this.store.unsyncedConversations()) {
      const { id: groupId, isPinned, readUpTo } = record
      try {
        await connection.ask('mark', { groupId, isPinned, readUpTo })
      } catch (error) {
        if (!isPermanentError(error)) return
      }
      await this.store.markSynced(record)
    }
  }

  private async tryToConnect(): Promise<void> {
    const attempt = ++this.attemptCount
    const login = await this.loginStore.load()
    if (login?.userId !== this.store.userId) throw createImError('notLoggedIn')
    // Stopped, or another one has begun meanwhile with a newer login.
    if (attempt !== this.attemptCount) throw createImError('unreachable')
    this.disconnect()
    const connection: ImConnection = new ImConnection(
      this.environment.openSocket(),
      { ...this.timeouts },
      (told) => {
        if (connection === this.connection) this.handleServiceEvent(told)
      },
      (late) => {
        if (late) this.timeouts[late] = Math.min(this.timeouts[late] * 3, maxTimeouts[late])
        if (connection === this.connection) this.scheduleReconnect()
      },
      (time) => {
        const clockOffset = time - Date.now()
        const isSet = Math.abs(clockOffset - this.state.clockOffset) > minClockDriftMs
        if (isSet && connection === this.connection) this.setState({ ...this.state, clockOffset })
      },
    )
    this.connection = connection
    try {
      await this.logIn(connection, login)
    } catch (error) {
      if (connection === this.connection) this.handleLoginError(error)
      throw error
    }
    this.caughtUp = this.catchUp(connection)
    this.caughtUp.catch((error) => this.reconnectAfterError(connection, error))
  }

  private async logIn(connection: ImConnection, login: ImLogin): Promise<void> {
    const [deviceId, deviceName] = [await this.loginStore.deviceId(), await this.environment.deviceName()]
    const seen = await this.store.seenRevision()
    const ask = { ...login, deviceId, deviceName, since: seen }
    const { storeId, revision, time, marks } = await connection.ask('login', ask)
    if ((await this.store.get('storeId')) !== storeId || seen > revision) {
      await this.fetchInitialState(connection, revision)
      await this.store.set('storeId', storeId)
    } else await this.store.applyMarks(marks)
    if (connection !== this.connection) throw createImError('unreachable')
    this.timeouts.opening = minTimeouts.opening
    this.sendingIds.clear()
    this.setState({ isConnected: true, clockOffset: time - Date.now() })
    this.emit({ kind: 'connection', name: 'connected', args: [] })
  }

  /** The first time on this device: the conversations as they are now; their history comes when it is looked at. */
  private async fetchInitialState(connection: ImConnection, revision: number): Promise<void> {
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
    await this.store.resetConversations(conversations, revision)
  }

  private async catchUp(connection: ImConnection): Promise<void> {
    this.flushOutbox()
    /** What happens from now on is told right after the last page: each has to join the news the moment it comes. */
    const fetch = async (since: number): Promise<Questions['changes']['answer']> => {
      const page = await connection.ask('changes', { since })
      if (connection === this.connection) this.pendingChanges.push(...page.changes)
      return page
    }
    let next = fetch(await this.store.seenRevision())
    for (let isComplete = false; !isComplete; ) {
      const page = await next
      if (connection !== this.connection) return
      isComplete = page.isComplete
      if (!isComplete) {
        // It comes while this one is written, and may fail before anybody looks at it.
        next = fetch(page.until)
        next.catch(() => {})
      }
      await this.applyPendingChanges()
      // Whatever else happened was not for this user. A full phone can't note that, and is told again the next time.
      if (isComplete) await this.applyBatch([], page.until).catch(() => {})
    }
    this.storageFailures = 0
  }

  private async send(connection: ImConnection, message: Questions['send']['ask']): Promise<void> {
    try {
      const { known } = await connection.ask('send', message)
      if (known) {
        // It may be among what is still to come, unless that was before the user was in the group anew.
        // Should that fail, the service has taken this message all the same.
        await this.caughtUp.catch(() => {})
        await this.store.markDelivered(known)
      }
    } catch (error) {
      if (!isPermanentError(error)) return
      await this.store.rejectMessage(message.id, error)
    }
    this.environment.onChanges()
  }

  private handleServiceEvent(told: Extract<FromService, { tell: string }>): void {
    if (told.tell === 'changes') {
      const { connection } = this
      this.pendingChanges.push(...told.changes)
      this.applyPendingChanges().catch((error) => this.reconnectAfterError(connection, error))
    } else if (told.tell === 'signal') {
      const message = messageFromRecord({ ...told.message, status: 'success' }, this.store.userId, 0)
      this.emit({ kind: 'chat', name: 'messagesReceived', args: [[message]] })
    } else if (told.tell === 'read') {
      const receipt = { conversationId: told.groupId, userId: told.userId }
      this.emit({ kind: 'chat', name: 'groupMessagesRead', args: [[receipt]] })
    } else if (told.tell === 'push') {
      this.emit({ kind: 'push', name: 'received', args: [told.message] })
    } else if (told.tell === 'kicked') {
      this.emit({ kind: 'connection', name: 'loggedInOnOtherDevice', args: [told.deviceName] })
      this.endSession('kickedByOtherDevice')
    } else if (told.tell === 'removed') this.endSession('removedFromServer')
    else this.emit({ kind: 'connection', name: told.tell, args: [] })
  }

  /** One batch after the other, whoever brought it. */
  private async applyPendingChanges(): Promise<void> {
    if (this.pendingChanges.length > 0) this.applyingChanges ??= this.applyAllBatches()
    await this.applyingChanges
  }

  private async applyAllBatches(): Promise<void> {
    try {
      while (this.pendingChanges.length > 0) await this.applyBatch(this.pendingChanges.splice(0, batchSize))
    } catch (error) {
      // Taking in what follows would leave a gap; it is asked for again.
      this.pendingChanges = []
      throw error
    } finally {
      this.applyingChanges = undefined
    }
  }

  private async applyBatch(changes: Change[], until?: number): Promise<void> {
    const strangers = await this.store.applyChanges(changes, until)
    // Not at the login: a phone that is full would log in again and again.
    this.retryDelay = minRetryDelay
    for (const groupId of strangers) {
      const group = await this.ask('group', { groupId }).catch(() => undefined)
      if (group) await this.store.setGroup(group)
    }
    this.environment.onChanges()
  }

  private reconnectAfterError(connection: ImConnection | undefined, error: unknown): void {
    if (!isUnreachable(error) && !this.isStopped) {
      console.error('The messages could not be taken in:', error)
      // Once may be chance.
      if (++this.storageFailures > 1) this.emit({ kind: 'connection', name: 'storageFailed', args: [] })
    }
    if (connection === this.connection) connection?.close()
  }

  private handleLoginError(error: unknown): void {
    if (!(error instanceof ImError)) this.reconnectAfterError(this.connection, error)
    else if (error.code === ImErrorCode.loggedInElsewhere) this.endSession('kickedByOtherDevice')
    else this.disconnect()
  }

  private endSession(reason: 'kickedByOtherDevice' | 'removedFromServer'): void {
    this.disconnect()
    void this.loginStore.clear().then(() => this.emit({ kind: 'connection', name: reason, args: [] }))
  }

  private scheduleReconnect(): void {
    this.disconnect()
    if (this.isStopped) return
    this.retryTimer = setTimeout(() => void this.retryConnect(), this.retryDelay * (0.5 + Math.random() / 2))
    this.retryDelay = Math.min(this.retryDelay * 1.5, maxRetryDelay)
  }

  private async retryConnect(): Promise<void> {
    // On a slow phone, the attempt whose connection was lost may not have noticed yet.
    await this.connectAttempt?.catch(() => {})
    await this.connectInBackground()
  }

  private disconnect(): void {
    clearTimeout(this.retryTimer)
    const { connection } = this
    this.connection = undefined
    connection?.close()
    if (!this.state.isConnected) return
    this.setState({ ...this.state, isConnected: false })
    this.emit({ kind: 'connection', name: 'disconnected', args: [] })
  }

  private setState(state: SessionState): void {
    this.state = state
    if (!this.isStopped) this.environment.onState(state)
  }

  private emit(event: ImEvent): void {
    if (!this.isStopped || event.kind !== 'connection') this.environment.onEvent(event)
  }
}

const tokenErrors: number[] = [ImErrorCode.tokenExpired, ImErrorCode.wrongToken]

/** The service will never take this. Whatever else it says, it may after the next login. */
const isPermanentError = (error: unknown): error is ImError =>
  error instanceof ImError && (error.code === ImErrorCode.refused || error.code === ImErrorCode.unknownGroup)

const isUnreachable = (error: unknown) => error instanceof ImError && error.code === ImErrorCode.unreachable
