import { withTimeout } from '../withTimeout'
import { ImError, ImErrorCode } from './ImClient'
import { type ConnectionTimeouts, ImConnection } from './ImConnection'
import type { ImEvent } from './ImEvent'
import type { ImStore } from './ImStore'
import type { LoginCredentials, LoginStore } from './LoginStore'
import {
  type Change,
  createImError,
  type FromService,
  type ServiceRequestName,
  type ServiceRequests,
} from './protocol'
import { messageFromRecord } from './records'

/**
 * Changes per transaction. Many, because the app saves and renders all changed groups after each one, which takes a slow
 * phone longer than the changes themselves. With 1,000, slow phones freeze for a second.
 */
const batchSize = 400
const minRetryDelay = 300
const maxRetryDelay = 30_000
const minTimeouts: ConnectionTimeouts = { opening: 10_000, answers: 10_000 }
/** On a slow connection, a single very long message may take more than a minute. */
const maxTimeouts: ConnectionTimeouts = { opening: 30_000, answers: 90_000 }
/** Signing out must not wait for an unreachable service. */
const logoutTimeout = 1500
/** Smaller differences come from network latency. */
const minClockDriftMs = 1000

export interface SessionState {
  isConnected: boolean
  /** How far the service's clock is ahead of this device's, in ms. */
  clockOffset: number
}

interface SessionEnvironment {
  openSocket(): WebSocket
  deviceName(): Promise<string>
  onState(state: SessionState): void
  onEvent(event: ImEvent): void
  /** Called when messages or groups have changed in the database. */
  onChanges(): void
}

/**
 * This browser's session with the messaging service: connects and reconnects, syncs all changes since the last time,
 * and sends the outbox.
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
  /** Number of database errors in a row. */
  private storageFailures = 0
  /** Changes that were received but not written yet, in order. */
  private pendingChanges: Change[] = []
  private applyingChanges: Promise<void> | undefined
  /** Settled once all changes from before the current connection are synced. */
  private caughtUp = Promise.resolve()
  /** Ids of messages that the current connection is sending or has sent. */
  private readonly sendingIds = new Set<string>()

  constructor(
    private readonly store: ImStore,
    private readonly loginStore: LoginStore,
    private readonly environment: SessionEnvironment,
  ) {}

  /** Rejects if this attempt fails. Retries follow, unless the service has refused the login. */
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

  /** Connects unless an attempt is in progress. Never rejects. */
  async connectInBackground(): Promise<void> {
    if (this.connectAttempt) return
    try {
      await this.connect()
    } catch (error) {
      const needsNewToken = error instanceof ImError && tokenErrors.includes(error.code)
      if (needsNewToken) this.emit({ kind: 'connection', name: 'tokenDidExpire', args: [] })
    }
  }

  /** Call this when the device is online or visible again, or if there is something to send. */
  pingOrReconnect(): void {
    this.retryDelay = minRetryDelay
    this.timeouts.answers = minTimeouts.answers
    if (this.state.isConnected) this.connection?.ping()
    else void this.connectInBackground()
  }

  /** Closes the current connection, so that nothing else is sent over it, and reconnects quickly. */
  dropConnection(): void {
    this.retryDelay = minRetryDelay
    this.connection?.close()
  }

  async ask<Q extends ServiceRequestName>(
    question: Q,
    ask: ServiceRequests[Q]['ask'],
  ): Promise<ServiceRequests[Q]['answer']> {
    if (!this.connection || !this.state.isConnected) throw createImError('unreachable')
    return this.connection.ask(question, ask)
  }

  /**
   * Fetches a page of the history, and saves it immediately for all tabs, because later changes only apply to messages
   * that are stored.
   */
  async fetchHistory(ask: ServiceRequests['history']['ask']): Promise<ServiceRequests['history']['answer']> {
    // If the user has just joined the group, sync first. Otherwise `saveHistory` would leave out earlier messages as
    // not synced yet, although no sync will ever bring them.
    const hasJustJoined = !(await this.store.conversation(ask.groupId)).group
    if (hasJustJoined) await this.caughtUp.then(() => this.applyPendingChanges()).catch(() => {})
    const page = await this.ask('history', ask)
    await this.store.saveHistory(ask.groupId, page.messages, ask.before).catch((error) => {
      // The page can be shown nevertheless.
      console.error('The message history could not be saved:', error)
    })
    this.environment.onChanges()
    return page
  }

  async logOut(): Promise<void> {
    const loggedOut = this.ask('logout', {}).catch(() => {})
    await withTimeout(logoutTimeout, loggedOut)
    await this.loginStore.clear()
    this.disconnect()
  }

  /** Ends the session without connection events, because another tab has taken over. */
  stop(): void {
    this.isStopped = true
    this.attemptCount++
    // The next session syncs these again. After deleting the account, nothing may be written any more.
    this.pendingChanges = []
    this.disconnect()
  }

  /** Sends unsent messages, and the pinned and read marks that the service doesn't have yet. */
  flushOutbox(): void {
    const { connection } = this
    if (!connection || !this.state.isConnected) this.pingOrReconnect()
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
    const attemptNumber = ++this.attemptCount
    const login = await this.loginStore.load()
    if (login?.userId !== this.store.userId) throw createImError('notLoggedIn')
    // The session was stopped, or another attempt has started, maybe with a newer login.
    if (attemptNumber !== this.attemptCount) throw createImError('unreachable')
    this.disconnect()
    const connection: ImConnection = new ImConnection(
      this.environment.openSocket(),
      { ...this.timeouts },
      (event) => {
        if (connection === this.connection) this.handleServiceEvent(event)
      },
      (timeout) => {
        if (timeout) this.timeouts[timeout] = Math.min(this.timeouts[timeout] * 3, maxTimeouts[timeout])
        if (connection === this.connection) this.scheduleReconnect()
      },
      (time) => {
        const clockOffset = time - Date.now()
        const hasClockChanged = Math.abs(clockOffset - this.state.clockOffset) > minClockDriftMs
        if (hasClockChanged && connection === this.connection) this.setState({ ...this.state, clockOffset })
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

  private async logIn(connection: ImConnection, login: LoginCredentials): Promise<void> {
    const [deviceId, deviceName] = [await this.loginStore.deviceId(), await this.environment.deviceName()]
    const lastSyncedRevision = await this.store.lastSyncedRevision()
    const ask = { ...login, deviceId, deviceName, since: lastSyncedRevision }
    const { storeId, revision, time, marks } = await connection.ask('login', ask)
    const isLocalDataInvalid =
      (await this.store.getValue('storeId')) !== storeId || lastSyncedRevision > revision
    if (isLocalDataInvalid) {
      await this.fetchInitialState(connection, revision)
      await this.store.setValue('storeId', storeId)
    } else await this.store.applyMarks(marks)
    if (connection !== this.connection) throw createImError('unreachable')
    this.timeouts.opening = minTimeouts.opening
    this.sendingIds.clear()
    this.setState({ isConnected: true, clockOffset: time - Date.now() })
    this.emit({ kind: 'connection', name: 'connected', args: [] })
  }

  /** For devices without valid local data: loads the conversations. Their history is fetched when they are opened. */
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

  /** Sends the outbox, and syncs all changes since the last time. */
  private async catchUp(connection: ImConnection): Promise<void> {
    this.flushOutbox()
    let since = await this.store.lastSyncedRevision()
    for (let isComplete = false; !isComplete; ) {
      const page = await connection.ask('changes', { since })
      if (connection !== this.connection) return
      since = page.until
      isComplete = page.isComplete
      // Queue the page immediately, because the service pushes newer changes right after the last one.
      this.pendingChanges.push(...page.changes)
      const written = this.applyPendingChanges()
      // Fetch the next page in the meantime, unless that would take too much memory.
      if (isComplete || this.pendingChanges.length >= batchSize) await written
    }
    // Writing has failed, or the connection was lost.
    if (connection !== this.connection) return
    // The remaining revisions don't concern this user. If the disk is too full to save that, they are synced again.
    await this.applyBatch([], since).catch(() => {})
    this.storageFailures = 0
  }

  private async send(connection: ImConnection, message: ServiceRequests['send']['ask']): Promise<void> {
    try {
      const { known } = await connection.ask('send', message)
      if (known) {
        // The service had accepted this message before, but the ack got lost. The current sync may still bring the
        // message, unless the user was removed from the group and added again. Ignore sync errors: the message is sent.
        await this.caughtUp.catch(() => {})
        await this.store.handleLateAck(known)
      }
    } catch (error) {
      if (!isPermanentError(error)) return
      await this.store.rejectMessage(message.id, error)
    }
    this.environment.onChanges()
  }

  private handleServiceEvent(event: Extract<FromService, { tell: string }>): void {
    if (event.tell === 'changes') {
      this.pendingChanges.push(...event.changes)
      void this.applyPendingChanges()
    } else if (event.tell === 'signal') {
      const message = messageFromRecord({ ...event.message, status: 'success' }, this.store.userId, 0)
      this.emit({ kind: 'chat', name: 'messagesReceived', args: [[message]] })
    } else if (event.tell === 'read') {
      const receipt = { conversationId: event.groupId, userId: event.userId }
      this.emit({ kind: 'chat', name: 'groupMessagesRead', args: [[receipt]] })
    } else if (event.tell === 'push') {
      this.emit({ kind: 'push', name: 'received', args: [event.message] })
    } else if (event.tell === 'kicked') {
      this.emit({ kind: 'connection', name: 'loggedInOnOtherDevice', args: [event.deviceName] })
      this.endSession('kickedByOtherDevice')
    } else if (event.tell === 'removed') this.endSession('removedFromServer')
    else this.emit({ kind: 'connection', name: event.tell, args: [] })
  }

  /** Applies one batch at a time, even if this is called several times. Never rejects, but reconnects after an error. */
  private async applyPendingChanges(): Promise<void> {
    if (this.pendingChanges.length > 0) this.applyingChanges ??= this.applyAllBatches()
    await this.applyingChanges
  }

  private async applyAllBatches(): Promise<void> {
    try {
      while (this.pendingChanges.length > 0) await this.applyBatch(this.pendingChanges.splice(0, batchSize))
    } catch (error) {
      // Applying later changes would leave a gap. Drop them, and sync them again after reconnecting.
      this.pendingChanges = []
      this.reconnectAfterError(this.connection, error)
    } finally {
      this.applyingChanges = undefined
    }
  }

  private async applyBatch(changes: Change[], until?: number): Promise<void> {
    const unknownGroupIds = await this.store.applyChanges(changes, until)
    // Reset the backoff only after saving, not at login, or a device with a full disk would constantly reconnect.
    this.retryDelay = minRetryDelay
    for (const groupId of unknownGroupIds) {
      const group = await this.ask('group', { groupId }).catch(() => undefined)
      if (group) await this.store.setGroup(group)
    }
    this.environment.onChanges()
  }

  private reconnectAfterError(connection: ImConnection | undefined, error: unknown): void {
    if (!isUnreachable(error) && !this.isStopped) {
      console.error('The messages could not be synced:', error)
      // Ignore a single failure.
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
    const jitter = 0.5 + Math.random() / 2
    this.retryTimer = setTimeout(() => void this.retryConnect(), this.retryDelay * jitter)
    this.retryDelay = Math.min(this.retryDelay * 1.5, maxRetryDelay)
  }

  private async retryConnect(): Promise<void> {
    // On a slow phone, the previous attempt may not have noticed yet that its connection was lost.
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

/** True if the service will never accept the request. After other errors, it may do so after the next login. */
const isPermanentError = (error: unknown): error is ImError =>
  error instanceof ImError && (error.code === ImErrorCode.refused || error.code === ImErrorCode.unknownGroup)

const isUnreachable = (error: unknown) => error instanceof ImError && error.code === ImErrorCode.unreachable
