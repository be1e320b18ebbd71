import { ask } from '../../core/api/ask'
import { isFinalResponse } from '../../core/api/isFinalResponse'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { type GroupMessaging, messagesPerScreen } from '../../model/message/GroupMessaging'
import { recallMessage } from '../../model/message/messageCalls'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImClient, ImMessage, ImPage } from '../../platform/im/ImClient'
import { withTimeout } from '../../platform/withTimeout'
import { pendingRecalls } from './pendingRecalls'
import { showRecallError } from './showRecallError'

const pageSize = 50
/** Whoever waits longer than that would rather see the few that are here. */
const historyTimeout = 800

/** The way of all group messages out of the app, and of those from earlier into it. */
export class ImGroupMessaging implements GroupMessaging {
  constructor(
    private readonly client: ImClient,
    private readonly isServiceUsable: () => boolean,
  ) {}

  async sendTextMessageMap(imGroupId: ImGroupId, payload: Record<string, unknown>): Promise<ImMessage> {
    const message = this.client.createMessage(imGroupId, 'group_chat', {})
    payload.agora_meta_id = message.id
    payload.x_app = 'rilk'
    message.body.params = { app_customexts: JSON.stringify(payload) }
    try {
      return await this.client.send(message)
    } catch (error) {
      inAppLogUtil.logError(`agora: The message was not sent: ${error}`)
      throw error
    }
  }

  async cancelSend(messageId: string): Promise<void> {
    pendingRecalls.set(messageId, '')
    const sent = await this.client.cancelUnsent(messageId)
    // It went out while it still showed as unsent, and may have been told of already.
    if (sent) this.recallIfWithdrawn([sent])
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return this.client.hasMessage(messageId).catch(() => true)
  }

  hasPendingRecall(messageId: string): boolean {
    return pendingRecalls.all().has(messageId)
  }

  /** A message that was taken back may have been on its way already, over a connection that was thought dead. */
  recallIfWithdrawn(messages: readonly ImMessage[]): void {
    const withdrawn = pendingRecalls.all()
    const late = messages.filter(({ id }) => withdrawn.has(id))
    for (const message of late) pendingRecalls.set(message.id, parseMessage(message)?.id ?? '')
    if (late.length > 0) void this.sendPendingRecalls()
  }

  /** Asks for the recall of what has gone out all the same, at each new connection until there is an answer. */
  async sendPendingRecalls(): Promise<void> {
    for (const [imMessageId, id] of pendingRecalls.all()) {
      if (id === '') continue
      const reply = await ask(recallMessage, { message_id: id })
      // Asked for more than once, it has been settled meanwhile.
      if (!this.hasPendingRecall(imMessageId) || !isFinalResponse(reply)) continue
      // The user may be out of the group. Should they be added again, its history brings the message back here.
      if (reply.status === 404) pendingRecalls.set(imMessageId, '')
      else {
        pendingRecalls.remove(imMessageId)
        if (!reply.data?.success) showRecallError(reply)
      }
    }
  }

  resendMessage(message: ImMessage): void {
    this.client.resend(message)
  }

  /** What fills the screen when the conversation opens, newest first; nothing when the phone has less than that. */
  async prefetchMessages(imGroupId: ImGroupId): Promise<readonly ImMessage[]> {
    const kept = (
      await this.client.messages(imGroupId, undefined, messagesPerScreen).catch(() => [])
    ).toReversed()
    // So many are taken for a part of the conversation: a whole one of just that length comes when it is opened.
    return (kept.length === messagesPerScreen) !== this.isCompleteHistory(kept, imGroupId) ? kept : []
  }

  async fetchHistoryMessages(
    before: string | undefined,
    imGroupId: ImGroupId,
  ): Promise<ImPage<ImMessage> | undefined> {
    const kept = (await this.client.messages(imGroupId, before, pageSize)).toReversed()
    const oldest = kept.at(-1)?.id
    if (this.isCompleteHistory(kept, imGroupId)) return { items: kept, cursor: '' }
    // Few are here: the service is asked first, so that nothing moves.
    if (kept.length < messagesPerScreen && this.isServiceUsable()) {
      // The service may have what still waits here, at another place.
      const oldestSent = kept.findLast(({ status }) => status === 'success')?.id
      const older = this.fetchOlder(oldestSent ?? before, imGroupId)
      const page = await (oldest ? withTimeout(historyTimeout, older) : older)
      if (page) {
        const fetched = new Set(page.items.map(({ id }) => id))
        const others = kept.filter(({ id }) => !fetched.has(id))
        return { items: [...others, ...page.items], cursor: page.cursor }
      }
    }
    return oldest ? { items: kept, cursor: oldest } : undefined
  }

  private async fetchOlder(
    before: string | undefined,
    imGroupId: ImGroupId,
  ): Promise<ImPage<ImMessage> | undefined> {
    try {
      const { items, cursor } = await this.fetchPage(before, imGroupId)
      if (!cursor) this.saveFirstMessageId(imGroupId, items[0]?.id ?? before)
      return { items: items.reverse(), cursor }
    } catch (error) {
      inAppLogUtil.logError(`agora: Earlier messages can't be had: ${error}`)
      return undefined
    }
  }

  /** With the first message of all, the phone has the whole conversation and need not ask the service. */
  private isCompleteHistory(newestFirst: readonly ImMessage[], imGroupId: ImGroupId): boolean {
    const oldest = newestFirst.at(-1)
    if (!oldest) return false
    // Whoever has just made a group doesn't wait for what was said there before.
    if (parseMessage(oldest)?.translation?.key === 'create_group_success') return true
    return oldest.id === locator.find(StorageService).storage.get(this.firstMessageKey(imGroupId))
  }

  private saveFirstMessageId(imGroupId: ImGroupId, id: string | undefined): void {
    if (id) locator.find(StorageService).storage.set(this.firstMessageKey(imGroupId), id)
  }

  /** Where a conversation begins is another place for each user of the phone. */
  private firstMessageKey(imGroupId: ImGroupId): string {
    return `firstMessage.${this.client.currentUserId}.${imGroupId}`
  }

  /** Brings what was said in the group before onto the phone. */
  async syncMessages(imGroupId: ImGroupId): Promise<void> {
    let before: string | undefined
    do {
      before = (await this.fetchPage(before, imGroupId)).cursor
    } while (before)
  }

  /** Oldest first. Whoever was added to a group anew finds there also what went out although it was taken back. */
  private async fetchPage(before: string | undefined, imGroupId: ImGroupId): Promise<ImPage<ImMessage>> {
    const page = await this.client.fetchHistory(imGroupId, before, pageSize)
    this.recallIfWithdrawn(page.items)
    return page
  }
}
