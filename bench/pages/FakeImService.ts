/*
 * Stands in for the server side of a messaging socket, inside the page and without a network. It
 * stores no messages: each is computed from its `order`, and `revision` tells how many exist.
 * Requests come in through the socket's `send`, are answered by `answer`, and go back through the
 * same delayed `send` that announces new messages.
 */
import type {
  Change,
  FromService,
  ServiceRequests,
  ToService,
  WireConversation,
  WireMessage,
} from '../../src/platform/im/protocol'

/** A fake messaging service. Its messages are generated, and go to each group in turn. */
export class FakeImService {
  /** The `order` of the latest message. */
  revision = 0
  private socket: WebSocket | undefined

  constructor(private readonly groupCount: number) {}

  /**
   * The same `order` gives the same message id, group and revision, so history and changes agree.
   * With 5 groups, message 7 belongs to `group-2`.
   */
  message(order: number): WireMessage {
    const payload = {
      id: crypto.randomUUID(),
      content: `Message ${order}, as long as most messages are. `.repeat(3),
      message_type: 1,
      content_type: 1,
      created_at: new Date(order).toISOString(),
      sender_user: { id: '1000000002', username: 'Ben', avatar_url: '/files/ready/ben.svg' },
    }
    return {
      id: `message-${order}`,
      groupId: `group-${order % this.groupCount}`,
      from: 'zorvi_user_1000000002',
      order,
      revision: order,
      time: order,
      event: 'group_chat',
      params: { app_data: JSON.stringify(payload) },
    }
  }

  change(order: number): Change {
    return { kind: 'message', revision: order, message: this.message(order) }
  }

  openSocket(): WebSocket {
    const socket = {
      close() {},
      send: (text: string) => {
        // Responds in a task of its own, which must not count as the app's.
        setTimeout(() => {
          const { number, ...request } = JSON.parse(text) as ToService
          this.send({ answerTo: number, answer: this.answer(request) } as FromService)
        })
      },
    } as unknown as WebSocket
    // Delayed, so that the caller can set `onopen` on the returned socket first.
    setTimeout(() => socket.onopen?.({} as Event))
    this.socket = socket
    return socket
  }

  sendNextMessage(): void {
    // Increments first, so the first message has order 1, not 0.
    this.send({ tell: 'changes', changes: [this.change(++this.revision)] })
  }

  private send(message: FromService): void {
    // Converted to text right away, so later changes to the objects don't reach the receiver.
    const event = { data: JSON.stringify(message) } as MessageEvent
    setTimeout(() => this.socket?.onmessage?.(event))
  }

  private answer({ question, ask }: Omit<ToService, 'number'>): object {
    if (question === 'login') {
      const { revision } = this
      return {
        storeId: 'bench',
        revision,
        time: Date.now(),
        marks: [],
      } satisfies ServiceRequests['login']['answer']
    }
    if (question === 'conversations') return { conversations: this.conversations(), cursor: '' }
    if (question === 'history') return { messages: this.history(ask as { groupId: string }), cursor: '' }
    if (question !== 'changes') return {}
    const { since } = ask as { since: number }
    // Hands out at most 500 changes at a time. With `revision` 1200, `since` 1000 gives changes
    // 1001 to 1200 and is complete, while `since` 0 ends at 500 and the client has to ask again
    // from there.
    const until = Math.min(since + 500, this.revision)
    const changes = Array.from({ length: until - since }, (_, i) => this.change(since + i + 1))
    return { changes, until, isComplete: until === this.revision }
  }

  private history({ groupId }: { groupId: string }): WireMessage[] {
    // Orders start at 1, so the first message of `group-0` is number `groupCount`, not 0. With 5
    // groups and `revision` 12, `group-2` has messages 2, 7 and 12, and `group-0` has 5 and 10.
    // The count is 0 for a group that no message has reached.
    const firstOrder = Number(groupId.split('-')[1]) || this.groupCount
    const count = Math.floor((this.revision - firstOrder) / this.groupCount) + 1
    return Array.from({ length: count }, (_, i) => this.message(firstOrder + i * this.groupCount))
  }

  private conversations(): WireConversation[] {
    return Array.from({ length: this.groupCount }, (_, i) => ({
      group: {
        id: `group-${i}`,
        name: `Group ${i}`,
        extension: '{"group_avatar_url":"/x.svg"}',
        memberCount: 4,
      },
      isPinned: false,
      readUpTo: 0,
      unreadCount: 0,
    }))
  }
}
