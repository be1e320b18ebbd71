/*
 * Keeps two sets of conversations, the service's and the device's, and one list of messages, so
 * that tests can run without a network. Fetching conversations or a group copies them from the
 * service to the device, while marking or deleting a conversation changes the device's copy alone.
 * Methods that call `recordCall` leave their name in `calledMethods` and reject if a test has
 * planned an error for them. Events go to the handlers registered for their kind, so those must be
 * set before `login`, `goOnline`, `receiveMessage` or `emit`.
 */
import {
  type ImClient,
  type ImConversation,
  ImError,
  ImErrorCode,
  type ImGroup,
  type ImHandlers,
  type ImMessage,
  type ImPage,
} from '../../platform/im/ImClient'

/** In-memory fake of the messaging client and its service. Fires the same events when a test changes something. */
export class FakeImClient implements ImClient {
  isConnected = false
  isLoginBefore = false
  currentUserId = ''
  /** Conversations on the service. */
  readonly serverConversations = new Map<string, ImConversation>()
  /** Conversations on this device. */
  readonly localConversations = new Map<string, ImConversation>()
  /**
   * Messages of all conversations, oldest first. `messages` takes its pages from the end, so tests
   * must add them in that order.
   */
  readonly localMessages: ImMessage[] = []
  readonly calledMethods: string[] = []
  /** Errors by method name. The next call throws them. */
  readonly nextErrors = new Map<string, ImError>()
  /**
   * One entry per kind: a second `setHandlers` for the same kind replaces the first.
   */
  private readonly handlers = new Map<string, Partial<ImHandlers[keyof ImHandlers]>>()

  emit<Kind extends keyof ImHandlers, Name extends keyof ImHandlers[Kind] & string>(
    kind: Kind,
    name: Name,
    ...args: ImHandlers[Kind][Name] extends (...args: infer Args) => void ? Args : never
  ): void {
    const handler = this.handlers.get(kind) as Record<string, (...args: unknown[]) => void>
    // Handlers are partial, so an event that has no callback is skipped.
    handler[name]?.(...(args as unknown[]))
  }

  goOnline(): void {
    this.isConnected = true
    this.emit('connection', 'connected')
  }

  /** Simulates a message from another member. */
  receiveMessage(message: ImMessage): void {
    const { conversationId: id } = message
    // A message can arrive before its conversation was fetched. The service's copy then becomes
    // the device's, with one more unread. The conversation must be in one of the two maps.
    const conversation = this.localConversations.get(id) ?? this.serverConversations.get(id)!
    const unreadCount = conversation.unreadCount + 1
    this.localConversations.set(id, {
      ...conversation,
      unreadCount,
      latestMessage: message,
      latestReceivedMessage: message,
    })
    this.localMessages.push(message)
    // Comes last, so that a handler already finds the message and the new unread count on the
    // device.
    this.emit('chat', 'messagesReceived', [message])
  }

  async init(): Promise<void> {
    this.recordCall('init')
  }

  async login(userId: string): Promise<void> {
    // Before any change, so a planned error leaves the user id and the connection as they were.
    this.recordCall('login')
    this.currentUserId = userId
    this.goOnline()
  }

  async logout(): Promise<void> {
    this.recordCall('logout')
    this.isConnected = false
  }

  async renewToken(): Promise<void> {
    this.recordCall('renewToken')
  }

  setHandlers<Kind extends keyof ImHandlers>(
    kind: Kind,
    _: string,
    handlers: Partial<ImHandlers[Kind]>,
  ): void {
    this.handlers.set(kind, handlers)
  }

  startCallbacks(): void {}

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
      serverTime: Date.now(),
      status: 'create',
      isRead: true,
      body: { event, params },
    }
  }

  async send(message: ImMessage): Promise<ImMessage> {
    this.recordCall('send')
    this.localMessages.push(message)
    return message
  }

  resend(): void {}
  async cancelUnsent(messageId: string): Promise<ImMessage | undefined> {
    return this.localMessages.find(({ id }) => id === messageId)
  }

  async deleteMessage(): Promise<void> {}

  async conversations(ids: readonly string[]): Promise<ImConversation[]> {
    return [...this.localConversations.values()].filter(({ id }) => ids.includes(id))
  }

  async *conversationBatches(): AsyncIterable<ImConversation[]> {
    yield [...this.localConversations.values()]
  }

  /**
   * An unknown id gets a default conversation, which isn't stored. `updateConversation` builds on
   * it, so a change to an unknown conversation creates it on the device.
   */
  async conversation(id: string): Promise<ImConversation> {
    return (
      this.localConversations.get(id) ?? { id, type: 'group', isPinned: false, extension: {}, unreadCount: 0 }
    )
  }

  async fetchConversations({ cursor = '', limit = 30 }): Promise<ImPage<ImConversation>> {
    this.recordCall('fetchConversations')
    const all = [...this.serverConversations.values()]
    // The cursor is the offset of the next item, as text. With 70 conversations and a limit of 30,
    // the pages start at 0, 30 and 60, and the last has 10 items.
    const end = Number(cursor) + limit
    const items = all.slice(Number(cursor), end)
    for (const item of items) this.localConversations.set(item.id, item)
    return { items, cursor: end < all.length ? String(end) : '' }
  }

  async markAllRead(id: string): Promise<void> {
    await this.updateConversation(id, { unreadCount: 0 })
  }

  async markStoredRead(id: string): Promise<void> {
    await this.markAllRead(id)
  }

  /**
   * Subtracts the number of ids: 5 unread and 2 ids leave 3. The conversation must be on the
   * device, and `isRead` of the messages stays as it is.
   */
  async markRead(id: string, messageIds: readonly string[]): Promise<void> {
    const conversation = this.localConversations.get(id)!
    this.localConversations.set(id, {
      ...conversation,
      unreadCount: conversation.unreadCount - messageIds.length,
    })
  }

  async sendReadReceipt(id: string): Promise<void> {
    await this.markAllRead(id)
    this.recordCall('sendReadReceipt')
  }

  async setExtension(id: string, extension: Record<string, string>): Promise<void> {
    await this.updateConversation(id, { extension })
  }

  async setPinned(id: string, isPinned: boolean): Promise<void> {
    await this.updateConversation(id, { isPinned })
  }

  async deleteConversation(id: string): Promise<void> {
    this.recordCall('deleteConversation')
    this.localConversations.delete(id)
  }

  async deleteLocalConversation(id: string): Promise<void> {
    this.localConversations.delete(id)
  }

  async deleteLocalData(): Promise<void> {
    this.recordCall('deleteLocalData')
  }

  async messages(id: string, before?: string, limit = 50): Promise<ImMessage[]> {
    const all = this.localMessages.filter(({ conversationId }) => conversationId === id)
    const end = before ? all.findIndex((message) => message.id === before) : all.length
    // With 120 messages and the default limit, the pages are the indexes 70 to 119, 20 to 69 and 0
    // to 19. For the last, `end - limit` is -30, which `slice` would count from the end, so it's
    // raised to 0.
    return all.slice(Math.max(0, end - limit), end)
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return this.localMessages.some(({ id }) => id === messageId)
  }

  async fetchHistory(): Promise<ImPage<ImMessage>> {
    this.recordCall('fetchHistory')
    return { items: [], cursor: '' }
  }

  async group(id: string): Promise<ImGroup | undefined> {
    return this.localConversations.get(id)?.group
  }

  async fetchGroup(id: string): Promise<ImGroup> {
    this.recordCall('fetchGroup')
    const group = this.serverConversations.get(id)?.group
    if (!group) throw new ImError(ImErrorCode.unknownGroup, 'There is no such group')
    this.localConversations.set(id, { ...(await this.conversation(id)), group })
    return group
  }

  private async updateConversation(id: string, change: Partial<ImConversation>): Promise<void> {
    this.localConversations.set(id, { ...(await this.conversation(id)), ...change })
  }

  /** Throws the error that the test has set for this method in `nextErrors`. */
  private recordCall(name: string): void {
    this.calledMethods.push(name)
    const error = this.nextErrors.get(name)
    // Each error is used once, so a retry can succeed.
    this.nextErrors.delete(name)
    if (error) throw error
  }
}

export const createUnreachableError = () => new ImError(ImErrorCode.unreachable, 'Out of reach')
