import type { DexieOptions } from 'dexie'
import { backendSockets } from '../backendSockets'
import { browserDevice } from '../device/browserDevice'
import { serviceClock } from '../serviceClock'
import { siteStorage } from '../storage/siteStorage'
import {
  type ImClient,
  type ImConversation,
  ImError,
  type ImGroup,
  type ImHandlers,
  type ImMessage,
  type ImPage,
} from './ImClient'
import type { ImEvent } from './ImEvent'
import { ImStore } from './ImStore'
import { LoginKeeper } from './LoginKeeper'
import { isSignal, largestMessage, refusal } from './protocol'
import { isVisible, SharedSession, type Surroundings } from './SharedSession'
import { UnsavedMessages } from './UnsavedMessages'

/** How long a `send` waits before it calls the message unsent; without a connection there is less to wait for. */
const patience = { connected: 10_000, disconnected: 4_000 }
const pageSize = 50

interface Waiting {
  resolve(message: ImMessage): void
  reject(error: ImError): void
}

interface Opened {
  store: ImStore
  session: SharedSession
  unsaved: UnsavedMessages
}

/** The app's own messaging client: talks to the service at `/im` and keeps everything in the browser's database. */
export class WebImClient implements ImClient {
  isLoginBefore = false
  currentUserId = ''
  private readonly logins: LoginKeeper
  private readonly surroundings: Surroundings
  private readonly handlers = new Map<string, Partial<ImHandlers[keyof ImHandlers]>>()
  private readonly sends = new Map<string, Waiting>()
  private readonly events: { event: ImEvent; number: number | undefined }[] = []
  private isDelivering = false
  private isStarted = false
  private opened: Opened | undefined

  constructor(
    surroundings: Partial<Surroundings> = {},
    private readonly database?: DexieOptions,
    private readonly storage: Storage | undefined = siteStorage('localStorage'),
  ) {
    this.logins = new LoginKeeper(database)
    this.surroundings = {
      openSocket: () => new WebSocket(backendSockets.addressOf('/im')),
      openChannel: (name) => new BroadcastChannel(name),
      deviceName: async () => (await browserDevice.info()).model || 'Browser',
      // Where the browser keeps no data of sites, it refuses locks, too.
      locks: storage && globalThis.navigator?.locks,
      reload: () => location.reload(),
      ...surroundings,
    }
    if (typeof document === 'undefined') return
    // Who turns to something else leaves the connection as it is: to ask whether it stands could end one that is slow.
    document.addEventListener('visibilitychange', () => isVisible() && this.opened?.session.wake())
    window.addEventListener('online', () => this.opened?.session.wake())
    // What is written now and taken back must not go out over the old connection once the network is back.
    window.addEventListener('offline', () => this.opened?.session.drop())
  }

  get isConnected(): boolean {
    return this.opened?.session.state.isConnected ?? false
  }

  async init(_appKey: string, userId: string): Promise<void> {
    // First of all: the user may sign out before the login is read.
    const { store, session, unsaved } = this.open(userId)
    const login = await this.logins.load()
    this.isLoginBefore = login?.userId === userId
    // Left over from somebody whose sign-out was cut short.
    if (login && !this.isLoginBefore) await this.logins.forget()
    const messages = unsaved.all()
    for (const message of messages) {
      await store.addToOutbox(message)
      unsaved.remove(message.id)
    }
    if (messages.length > 0) session.flush()
  }

  async login(userId: string, token: string): Promise<void> {
    try {
      await this.logins.save({ userId, token })
    } catch (error) {
      this.call({ kind: 'connection', name: 'storageFailed', args: [] })
      throw error
    }
    await this.open(userId).session.order('logIn')
    this.isLoginBefore = true
  }

  async logout(): Promise<void> {
    await this.opened?.session.order('logOut').catch(() => {})
    try {
      await this.logins.forget()
    } finally {
      // Whoever wants to go is gone, also when the disk is broken.
      this.isLoginBefore = false
      this.close()
    }
  }

  async renewToken(token: string): Promise<void> {
    const { session } = this.use()
    await this.logins.save({ userId: this.currentUserId, token })
    await session.ask('renewToken', { token })
  }

  handle<Kind extends keyof ImHandlers>(
    kind: Kind,
    identifier: string,
    handlers: Partial<ImHandlers[Kind]>,
  ): void {
    this.handlers.set(`${kind} ${identifier}`, handlers)
  }

  startCallbacks(): void {
    this.isStarted = true
    void this.deliver()
  }

  createMessage(groupId: string, event: string, params: Record<string, string>): ImMessage {
    return {
      id: crypto.randomUUID(),
      conversationId: groupId,
      from: this.currentUserId,
      to: groupId,
      order: Number.MAX_SAFE_INTEGER,
      revision: 0,
      chatType: 'group',
      direction: 'send',
      serverTime: serviceClock.now(),
      status: 'create',
      isRead: true,
      body: { event, params },
    }
  }

  async send(message: ImMessage): Promise<ImMessage> {
    const { store, session, unsaved } = this.use()
    if (JSON.stringify(message).length > largestMessage) throw refusal('refused')
    if (isSignal(message.body.event)) {
      await session.ask('send', { id: message.id, groupId: message.to, ...message.body })
      return { ...message, status: 'success' }
    }
    const sent = new Promise<ImMessage>((resolve, reject) => this.sends.set(message.id, { resolve, reject }))
    // It may fail before anybody looks at it.
    sent.catch(() => {})
    unsaved.put(message)
    const isUnsent = await store.addToOutbox(message).finally(() => unsaved.remove(message.id))
    session.flush()
    const time = isUnsent ? patience[session.state.isConnected ? 'connected' : 'disconnected'] : 0
    const timer = setTimeout(() => void this.giveUp(message), time)
    return sent.finally(() => clearTimeout(timer))
  }

  resend(message: ImMessage): void {
    void this.opened?.store.addToOutbox(message).then(() => this.opened?.session.flush())
  }

  async withdraw(messageId: string): Promise<ImMessage | undefined> {
    return this.use().store.takeFromOutbox(messageId)
  }

  async deleteMessage(_conversationId: string, messageId: string): Promise<void> {
    await this.use().store.delete(messageId)
  }

  async conversations(ids: readonly string[]): Promise<ImConversation[]> {
    return (await this.opened?.store.conversations(ids)) ?? []
  }

  async *conversationParts(): AsyncIterable<ImConversation[]> {
    if (this.opened) yield* this.opened.store.conversationParts()
  }

  async conversation(id: string): Promise<ImConversation> {
    return this.use().store.conversation(id)
  }

  async fetchConversations({
    cursor = '',
    limit = 30,
    isPinnedOnly = false,
  }): Promise<ImPage<ImConversation>> {
    const { store, session } = this.use()
    const ask = { at: await store.seen(), cursor, limit, isPinnedOnly }
    const page = await session.ask('conversations', ask)
    return { items: await store.addConversations(page.conversations), cursor: page.cursor }
  }

  async markAllRead(conversationId: string): Promise<void> {
    const { store, session } = this.use()
    await store.markAllRead(conversationId)
    session.flush()
  }

  async markSeen(conversationId: string): Promise<void> {
    const { store, session } = this.use()
    await store.markSeen(conversationId)
    session.flush()
  }

  async markRead(conversationId: string, messageIds: readonly string[]): Promise<void> {
    const { store, session } = this.use()
    await store.markRead(conversationId, messageIds)
    session.flush()
  }

  async sendReadReceipt(conversationId: string): Promise<void> {
    const { store, session } = this.use()
    // What comes while the service is told is unread.
    const upTo = await store.markSeen(conversationId)
    await session.ask('read', { groupId: conversationId, upTo })
    // What the device lacks could be had all the time.
    await store.markAllRead(conversationId, upTo)
  }

  async setExtension(conversationId: string, extension: Record<string, string>): Promise<void> {
    return this.use().store.setExtension(conversationId, extension)
  }

  async setPinned(conversationId: string, isPinned: boolean): Promise<void> {
    const { store, session } = this.use()
    await store.setPinned(conversationId, isPinned)
    session.flush()
  }

  async deleteConversation(id: string, { withMessages }: { withMessages: boolean }): Promise<void> {
    const { store, session } = this.use()
    const upTo = await store.seen()
    await session.ask('forget', { groupId: id, withMessages, upTo })
    await store.deleteConversation(id, withMessages, upTo)
  }

  async deleteLocalConversation(id: string): Promise<void> {
    await this.use().store.deleteConversation(id, true)
  }

  async deleteAllLocal(): Promise<void> {
    const store = this.opened?.store
    // First: what still arrives would be written, and tell of a gap.
    await this.logout()
    await store?.deleteAll()
  }

  async messages(conversationId: string, before?: string, limit = pageSize): Promise<ImMessage[]> {
    return this.use().store.page(conversationId, before, limit)
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return this.use().store.has(messageId)
  }

  async fetchHistory(conversationId: string, before?: string, limit = pageSize): Promise<ImPage<ImMessage>> {
    const { store, session } = this.use()
    const page = await session.ask('history', { groupId: conversationId, limit, ...(before && { before }) })
    return { items: await store.history(conversationId, page.messages), cursor: page.cursor }
  }

  async group(id: string): Promise<ImGroup | undefined> {
    return (await this.use().store.conversation(id)).group
  }

  async fetchGroup(id: string): Promise<ImGroup> {
    const { store, session } = this.use()
    const group = await session.ask('group', { groupId: id })
    await store.setGroup(group)
    return group
  }

  private use(): Opened {
    if (!this.opened) throw refusal('notLoggedIn')
    return this.opened
  }

  private open(userId: string): Opened {
    if (this.opened && userId === this.currentUserId) return this.opened
    this.close()
    this.currentUserId = userId
    const store = new ImStore(userId, this.database)
    const session = new SharedSession(store, this.logins, this.surroundings, (event, number) =>
      this.take(event, number),
    )
    this.opened = { store, session, unsaved: new UnsavedMessages(userId, this.storage) }
    return this.opened
  }

  private close(): void {
    this.opened?.session.close()
    this.opened = undefined
    this.currentUserId = ''
    this.events.length = 0
    // They wait in the outbox until this person is back.
    for (const { reject } of this.sends.values()) reject(refusal('unreachable'))
    this.sends.clear()
  }

  private async giveUp(message: ImMessage): Promise<void> {
    const waiting = this.sends.get(message.id)
    const failed = await this.opened?.store.markFailed(message.id)
    if (!waiting || !this.sends.delete(message.id)) return
    if (!failed) {
      waiting.resolve({ ...message, status: 'success' })
      return
    }
    const { code, description } = refusal('unreachable')
    waiting.reject(refusal('unreachable'))
    this.take({ kind: 'send', name: 'error', args: [message.id, failed, { code, description }] })
  }

  private take(event: ImEvent, number?: number): void {
    if (event.kind === 'connection') {
      this.call(event)
      return
    }
    if (event.kind === 'send') {
      const waiting = this.sends.get(event.args[0])
      this.sends.delete(event.args[0])
      if (event.name === 'success') waiting?.resolve(event.args[1])
      else waiting?.reject(new ImError(event.args[2].code, event.args[2].description))
    }
    this.events.push({ event, number })
    void this.deliver()
  }

  /** One event a task: the screen gets its turn, and who waits for a `send` goes on before the message comes back. */
  private async deliver(): Promise<void> {
    if (this.isDelivering) return
    this.isDelivering = true
    while (this.isStarted && this.events.length > 0) {
      await new Promise((resolve) => setTimeout(resolve))
      const next = this.events.shift()
      if (next) this.call(next.event)
      if (next?.number) this.opened?.session.noteHeard(next.number)
    }
    this.isDelivering = false
  }

  private call({ kind, name, args }: ImEvent): void {
    for (const [key, handlers] of this.handlers) {
      if (!key.startsWith(`${kind} `)) continue
      try {
        ;(handlers as Record<string, (...args: unknown[]) => void>)[name]?.(...args)
      } catch (error) {
        console.error(`A handler of "${name}" failed:`, error)
      }
    }
  }
}
