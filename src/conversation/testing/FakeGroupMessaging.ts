/*
 * Plays a group's messaging back end in memory: two arrays hold the delivered and the waiting
 * messages, and the event bus announces arrivals, edits and recalls. A send either throws
 * `sendError` or schedules `confirmSent`, which delivers an echo through `addMessage`. With the
 * code `unreachable`, the message also waits in `outbox` until `flushOutbox` confirms it. Methods
 * that fire events do so before they await `flushTasks`, so listeners have had a turn when the
 * returned promise settles.
 */
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageRecalled } from '../../core/events/MessageRecalled'
import { MessageUpdated } from '../../core/events/MessageUpdated'
import type { GroupMessaging } from '../../model/message/GroupMessaging'
import { testMessage } from '../../model/testing/testMessage'
import { type ImError, ImErrorCode, type ImMessage, type ImPage } from '../../platform/im/ImClient'

const pageSize = 50
/**
 * A timer callback runs after the promise callbacks that are already queued, so listeners' short
 * async work is done by then.
 */
const flushTasks = () => new Promise((resolve) => setTimeout(resolve))

/** In-memory messaging service with a single group, in which the signed-in user is "ana". */
export class FakeGroupMessaging implements GroupMessaging {
  /** Messages that all members have, oldest first. */
  readonly sentMessages: ImMessage[] = []
  readonly resent: string[] = []
  sendError: ImError | undefined
  private readonly outbox: ImMessage[] = []

  /** Delivers a message from another member or the back end. */
  async addMessage(
    payload: Record<string, unknown>,
    overrides?: Parameters<typeof testMessage>[1],
  ): Promise<ImMessage> {
    const message = testMessage({ id: `m${this.sentMessages.length}`, content: '', ...payload }, overrides)
    this.sentMessages.push(message)
    eventBus.fire(new AgoraMessageEvent(message))
    await flushTasks()
    return message
  }

  async edit({ id }: ImMessage, change: Record<string, unknown>): Promise<void> {
    const index = this.sentMessages.findIndex((message) => message.id === id)
    // Throws if the message isn't in `sentMessages`. The edit replaces the array's element instead
    // of mutating it, so objects handed out earlier keep their old content and revision.
    const { body, revision, ...message } = this.sentMessages[index]!
    const app_data = JSON.stringify({ ...JSON.parse(body.params.app_data!), ...change })
    const edited = { ...message, revision: revision + 1, body: { ...body, params: { app_data } } }
    this.sentMessages[index] = edited
    eventBus.fire(new MessageUpdated(edited))
    await flushTasks()
  }

  async recall(message: ImMessage): Promise<void> {
    this.sentMessages.splice(
      this.sentMessages.findIndex(({ id }) => id === message.id),
      1,
    )
    eventBus.fire(new MessageRecalled([message]))
    await flushTasks()
  }

  /** Sends the waiting messages, as after a reconnect. */
  async flushOutbox(): Promise<void> {
    for (const message of this.outbox.splice(0)) await this.confirmSent(message)
  }

  async sendTextMessageMap(_: string, payload: Record<string, unknown>): Promise<ImMessage> {
    const from = 'zorvi_user_ana'
    const order = Number.MAX_SAFE_INTEGER
    const message = testMessage(payload, { from, order, status: 'create', direction: 'send' })
    // Set before the first `await`, so the caller's payload has the id even if the send fails.
    payload.agora_meta_id = message.id
    if (this.sendError?.code === ImErrorCode.unreachable) {
      this.outbox.push(message)
      eventBus.fire(new AgoraMessageEvent(message))
    }
    await flushTasks()
    if (this.sendError) throw this.sendError
    // The echo waits for a timer, so the caller gets its result first.
    setTimeout(() => void this.confirmSent(message))
    return { ...message, status: 'success' }
  }

  async cancelSend(messageId: string): Promise<void> {
    this.outbox.splice(0, Infinity, ...this.outbox.filter(({ id }) => id !== messageId))
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return [...this.sentMessages, ...this.outbox].some(({ id }) => id === messageId)
  }

  resendMessage({ id }: ImMessage): void {
    this.resent.push(id)
  }

  async fetchHistoryMessages(before: string | undefined): Promise<ImPage<ImMessage> | undefined> {
    const all = [...this.sentMessages, ...this.outbox]
    // `before` is exclusive. With 120 messages, the first call returns 119 down to 70 and the id
    // of 70 as the cursor, the next one 69 to 20, and the last one 19 to 0 with an empty cursor.
    const end = before ? all.findIndex(({ id }) => id === before) : all.length
    const items = all.slice(Math.max(0, end - pageSize), end).reverse()
    await flushTasks()
    return { items, cursor: end > pageSize ? items.at(-1)!.id : '' }
  }

  /** Echoes the user's own message with its back-end id, as all members receive it. */
  private async confirmSent({ id, from, body }: ImMessage): Promise<void> {
    const payload = { ...JSON.parse(body.params.app_customexts!), id: `b-${id}` }
    const params = { app_data: JSON.stringify(payload) }
    await this.addMessage({}, { id, from, direction: 'send', body: { event: 'group_chat', params } })
  }
}
