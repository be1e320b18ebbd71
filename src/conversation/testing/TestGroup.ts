/*
 * Simulates a group chat from one user's side, without a network. What others say enters through
 * `say`, and the user's own messages through `sendTextMessageMap`, whose later `complete` call
 * feeds them into `say` too, so `said` grows in one place. `refusal` makes sends throw, and if its
 * code is `unreachable`, the message stays in `outbox`, where history and `hasMessage` still find
 * it, until `flush` or `withdraw` takes it out.
 */
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageContentChanged } from '../../core/events/MessageContentChanged'
import { MessageRecalled } from '../../core/events/MessageRecalled'
import type { GroupMessaging } from '../../model/message/GroupMessaging'
import { testMessage } from '../../model/testing/testMessage'
import { type ImError, ImErrorCode, type ImMessage, type ImPage } from '../../platform/im/ImClient'

const settled = () => new Promise((resolve) => setTimeout(resolve))

/** A group with a messaging service of its own, for a conversation in which the user is "ana". */
export class TestGroup implements GroupMessaging {
  /** Oldest first, as everybody has them. */
  readonly said: ImMessage[] = []
  readonly resent: string[] = []
  /**
   * Applies to all sends until it's reset, because sending doesn't clear it.
   */
  refusal: ImError | undefined
  private readonly outbox: ImMessage[] = []

  /** Somebody else, or the back end, says something. */
  async say(payload: Record<string, unknown>, more?: Parameters<typeof testMessage>[1]): Promise<ImMessage> {
    const message = testMessage({ id: `m${this.said.length}`, content: '', ...payload }, more)
    this.said.push(message)
    eventBus.fire(new AgoraMessageEvent(message))
    await settled()
    return message
  }

  async edit({ id }: ImMessage, change: Record<string, unknown>): Promise<void> {
    const place = this.said.findIndex((message) => message.id === id)
    const { body, revision, ...message } = this.said[place]!
    const app_data = JSON.stringify({ ...JSON.parse(body.params.app_data!), ...change })
    const edited = { ...message, revision: revision + 1, body: { ...body, params: { app_data } } }
    this.said[place] = edited
    eventBus.fire(new MessageContentChanged(edited))
    await settled()
  }

  async recall(message: ImMessage): Promise<void> {
    this.said.splice(
      this.said.findIndex(({ id }) => id === message.id),
      1,
    )
    eventBus.fire(new MessageRecalled([message]))
    await settled()
  }

  /** The connection is back. */
  async flush(): Promise<void> {
    // `splice(0)` empties the outbox before the first delivery, and awaiting each one keeps the
    // sending order.
    for (const message of this.outbox.splice(0)) await this.complete(message)
  }

  async sendTextMessageMap(_: string, payload: Record<string, unknown>): Promise<ImMessage> {
    const from = 'zorvi_user_ana'
    // No safe integer is higher, so an ascending sort by `order` puts the pending message at the
    // end.
    const order = Number.MAX_SAFE_INTEGER
    const message = testMessage(payload, { from, order, status: 'create', direction: 'send' })
    payload.agora_meta_id = message.id
    if (this.refusal?.code === ImErrorCode.unreachable) {
      this.outbox.push(message)
      eventBus.fire(new AgoraMessageEvent(message))
    }
    await settled()
    if (this.refusal) throw this.refusal
    setTimeout(() => void this.complete(message))
    return { ...message, status: 'success' }
  }

  async withdraw(messageId: string): Promise<void> {
    // Swaps the contents in place, since the field is readonly. An unknown id changes nothing.
    this.outbox.splice(0, Infinity, ...this.outbox.filter(({ id }) => id !== messageId))
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return [...this.said, ...this.outbox].some(({ id }) => id === messageId)
  }

  resendMessage({ id }: ImMessage): void {
    this.resent.push(id)
  }

  async fetchHistoryMessages(before: string | undefined): Promise<ImPage<ImMessage> | undefined> {
    const all = [...this.said, ...this.outbox]
    const end = before ? all.findIndex(({ id }) => id === before) : all.length
    const items = all.slice(Math.max(0, end - 50), end).reverse()
    await settled()
    // More than 50 messages before `end` means that older ones remain. With exactly 50, the cursor
    // is empty.
    return { items, cursor: end > 50 ? items.at(-1)!.id : '' }
  }

  /** Gives the user's own message its ids and returns it, as everybody gets it. */
  private async complete({ id, from, body }: ImMessage): Promise<void> {
    // The echo keeps the message's id, but its payload gets another: `x` becomes `b-x`. The
    // payload moves from `app_customexts` to `app_data`, where `edit` expects it.
    const payload = { ...JSON.parse(body.params.app_customexts!), id: `b-${id}` }
    const params = { app_data: JSON.stringify(payload) }
    await this.say({}, { id, from, direction: 'send', body: { event: 'group_chat', params } })
  }
}
