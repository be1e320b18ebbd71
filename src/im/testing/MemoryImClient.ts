/*
 * Plays both ends of a messaging connection for tests. `service` is what can be fetched, `phone`
 * is what has been fetched or has arrived, and `kept` has the messages themselves. A test can fill
 * these fields directly, or call `deliver` and `connect`, which change the state first and then
 * call the handlers given to `handle`. Methods that report to `called` leave a trace in `calls`
 * and can be made to fail once through `failures`.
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

/** A phone and a messaging service in memory. What the test does to it, it tells like the real one. */
export class MemoryImClient implements ImClient {
  isConnected = false
  isLoginBefore = false
  currentUserId = ''
  /** What the service has. */
  readonly service = new Map<string, ImConversation>()
  /** What is on this phone. */
  readonly phone = new Map<string, ImConversation>()
  readonly kept: ImMessage[] = []
  /**
   * In the order of the calls, failed ones included. Methods that don't use `called`, such as
   * `markAllRead`, leave no entry.
   */
  readonly calls: string[] = []
  /** Thrown by the next call of this name. */
  readonly failures = new Map<string, ImError>()
  private readonly handlers = new Map<string, Partial<ImHandlers[keyof ImHandlers]>>()

  /**
   * The argument types come from the handler's own signature, so an event with the wrong data
   * doesn't compile. Needs an earlier `handle` for this kind.
   */
  tell<Kind extends keyof ImHandlers, Name extends keyof ImHandlers[Kind] & string>(
    kind: Kind,
    name: Name,
    ...args: ImHandlers[Kind][Name] extends (...args: infer Args) => void ? Args : never
  ): void {
    const handler = this.handlers.get(kind) as Record<string, (...args: unknown[]) => void>
    handler[name]?.(...(args as unknown[]))
  }

  connect(): void {
    // Set before the handlers run, so that one that reads `isConnected` gets the new value.
    this.isConnected = true
    this.tell('connection', 'connected')
  }

  /** A message of somebody else's arrives. */
  deliver(message: ImMessage): void {
    const { conversationId: id } = message
    const conversation = this.phone.get(id) ?? this.service.get(id)!
    const unreadCount = conversation.unreadCount + 1
    this.phone.set(id, {
      ...conversation,
      unreadCount,
      latestMessage: message,
      latestReceivedMessage: message,
    })
    this.kept.push(message)
    this.tell('chat', 'messagesReceived', [message])
  }

  async init(): Promise<void> {
    this.called('init')
  }

  async login(userId: string): Promise<void> {
    this.called('login')
    this.currentUserId = userId
    this.connect()
  }

  async logout(): Promise<void> {
    this.called('logout')
    this.isConnected = false
  }

  async renewToken(): Promise<void> {
    this.called('renewToken')
  }

  handle<Kind extends keyof ImHandlers>(kind: Kind, _: string, handlers: Partial<ImHandlers[Kind]>): void {
    this.handlers.set(kind, handlers)
  }

  startCallbacks(): void {}

  /**
   * Doesn't store the message; `send` does. Its `order` is the highest safe integer, so it sorts
   * after messages with a smaller one, and it starts as read because it's the user's own.
   */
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
    // Throws before the message is added, so one that couldn't be sent isn't in `kept`.
    this.called('send')
    this.kept.push(message)
    return message
  }

  resend(): void {}
  async withdraw(messageId: string): Promise<ImMessage | undefined> {
    return this.kept.find(({ id }) => id === messageId)
  }

  async deleteMessage(): Promise<void> {}

  async conversations(ids: readonly string[]): Promise<ImConversation[]> {
    // The result has the order of `phone`, not that of `ids`, and leaves out unknown ids.
    return [...this.phone.values()].filter(({ id }) => ids.includes(id))
  }

  async *conversationParts(): AsyncIterable<ImConversation[]> {
    yield [...this.phone.values()]
  }

  async conversation(id: string): Promise<ImConversation> {
    return this.phone.get(id) ?? { id, type: 'group', isPinned: false, extension: {}, unreadCount: 0 }
  }

  async fetchConversations({ cursor = '', limit = 30 }): Promise<ImPage<ImConversation>> {
    this.called('fetchConversations')
    const all = [...this.service.values()]
    const end = Number(cursor) + limit
    const items = all.slice(Number(cursor), end)
    // Replaces the phone's copy entirely, so an unread count or extension changed there gives way
    // to the service's.
    for (const item of items) this.phone.set(item.id, item)
    return { items, cursor: end < all.length ? String(end) : '' }
  }

  async markAllRead(id: string): Promise<void> {
    await this.change(id, { unreadCount: 0 })
  }

  async markSeen(id: string): Promise<void> {
    await this.markAllRead(id)
  }

  async markRead(id: string, messageIds: readonly string[]): Promise<void> {
    const conversation = this.phone.get(id)!
    this.phone.set(id, { ...conversation, unreadCount: conversation.unreadCount - messageIds.length })
  }

  async sendReadReceipt(id: string): Promise<void> {
    // Runs first, so the count is 0 even when `called` throws.
    await this.markAllRead(id)
    this.called('sendReadReceipt')
  }

  async setExtension(id: string, extension: Record<string, string>): Promise<void> {
    await this.change(id, { extension })
  }

  async setPinned(id: string, isPinned: boolean): Promise<void> {
    await this.change(id, { isPinned })
  }

  /**
   * The service keeps its copy, so a later `fetchConversations` can bring the conversation back.
   * Its messages stay in `kept`.
   */
  async deleteConversation(id: string): Promise<void> {
    this.called('deleteConversation')
    this.phone.delete(id)
  }

  async deleteLocalConversation(id: string): Promise<void> {
    this.phone.delete(id)
  }

  async deleteAllLocal(): Promise<void> {
    this.called('deleteAllLocal')
  }

  async messages(id: string, before?: string, limit = 50): Promise<ImMessage[]> {
    const all = this.kept.filter(({ conversationId }) => conversationId === id)
    // `before` is exclusive and must be the id of a message of this conversation. The id of the
    // oldest gives an `end` of 0 and so an empty page, which tells a caller that there are no
    // older ones.
    const end = before ? all.findIndex((message) => message.id === before) : all.length
    return all.slice(Math.max(0, end - limit), end)
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return this.kept.some(({ id }) => id === messageId)
  }

  async fetchHistory(): Promise<ImPage<ImMessage>> {
    this.called('fetchHistory')
    return { items: [], cursor: '' }
  }

  async group(id: string): Promise<ImGroup | undefined> {
    return this.phone.get(id)?.group
  }

  async fetchGroup(id: string): Promise<ImGroup> {
    this.called('fetchGroup')
    const group = this.service.get(id)?.group
    // Also thrown when the service has the conversation but without a group.
    if (!group) throw new ImError(ImErrorCode.unknownGroup, 'There is no such group')
    this.phone.set(id, { ...(await this.conversation(id)), group })
    return group
  }

  private async change(id: string, change: Partial<ImConversation>): Promise<void> {
    // Stores a new object, so a conversation that a caller got earlier doesn't change under it.
    this.phone.set(id, { ...(await this.conversation(id)), ...change })
  }

  private called(name: string): void {
    this.calls.push(name)
    const failure = this.failures.get(name)
    // Removed before the throw, because the failure is for one call only.
    this.failures.delete(name)
    if (failure) throw failure
  }
}

export const outOfReach = () => new ImError(ImErrorCode.unreachable, 'Out of reach')
