import { ask } from '../../core/api/ask'
import { isRetryable } from '../../core/api/isRetryable'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { type GroupMessaging, messagesPerScreen } from '../../model/message/GroupMessaging'
import { recallMessage } from '../../model/message/messageEndpoints'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImClient, ImMessage, ImPage } from '../../platform/im/ImClient'
import { withTimeout } from '../../platform/withTimeout'
import { canceledSends } from './canceledSends'
import { showRecallError } from './showRecallError'

const pageSize = 50
/** How long to wait for the service before showing just the few messages on this device, in ms. */
const historyTimeout = 800

/** Stands for the back end's id of a canceled message in `canceledSends`. */
const notReceivedYet = ''

/** Sends, cancels and recalls group messages, and loads their history. */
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
    canceledSends.set(messageId, notReceivedYet)
    const sent = await this.client.cancelUnsent(messageId)
    // The message was already sent. If it was also received before this call, nothing else starts the recall.
    if (sent) this.recallIfCanceled([sent])
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return this.client.hasMessage(messageId).catch(() => true)
  }

  hasPendingRecall(messageId: string): boolean {
    return canceledSends.all().has(messageId)
  }

  /** Recalls canceled messages that were sent after all, for example over a connection that seemed dead. */
  recallIfCanceled(messages: readonly ImMessage[]): void {
    const canceled = canceledSends.all()
    const sentAnyway = messages.filter(({ id }) => canceled.has(id))
    for (const message of sentAnyway)
      canceledSends.set(message.id, parseMessage(message)?.id ?? notReceivedYet)
    if (sentAnyway.length > 0) void this.sendPendingRecalls()
  }

  /** Recalls canceled messages that were sent after all. Runs on each new connection until the back end responds. */
  async sendPendingRecalls(): Promise<void> {
    for (const [imMessageId, id] of canceledSends.all()) {
      if (id === notReceivedYet) continue
      const response = await ask(recallMessage, { message_id: id })
      // A parallel call may have settled the recall in the meantime.
      if (!this.hasPendingRecall(imMessageId) || isRetryable(response)) continue
      // The user may have left the group. Keep the recall: if they're added again, it's sent when the history brings the
      // message back.
      if (response.status === 404) canceledSends.set(imMessageId, notReceivedYet)
      else {
        canceledSends.remove(imMessageId)
        if (!response.data?.success) showRecallError(response)
      }
    }
  }

  resendMessage(message: ImMessage): void {
    this.client.resend(message)
  }

  /** The messages on the first screen of the conversation, newest first. Empty if this device has too few. */
  async prefetchMessages(imGroupId: ImGroupId): Promise<readonly ImMessage[]> {
    const stored = (
      await this.client.messages(imGroupId, undefined, messagesPerScreen).catch(() => [])
    ).toReversed()
    // `MessageHistory` assumes that there are older messages exactly if these fill the screen.
    const looksComplete = stored.length !== messagesPerScreen
    return looksComplete === this.isCompleteHistory(stored, imGroupId) ? stored : []
  }

  async fetchHistoryMessages(
    before: string | undefined,
    imGroupId: ImGroupId,
  ): Promise<ImPage<ImMessage> | undefined> {
    const stored = (await this.client.messages(imGroupId, before, pageSize)).toReversed()
    const oldest = stored.at(-1)?.id
    if (this.isCompleteHistory(stored, imGroupId)) return { items: stored, cursor: '' }
    // With so few messages, wait for the service first. Otherwise, they would move when older ones arrive.
    if (stored.length < messagesPerScreen && this.isServiceUsable()) {
      // Page from a sent message, because the service may have an unsent one at another position.
      const oldestSent = stored.findLast(({ status }) => status === 'success')?.id
      const older = this.fetchOlder(oldestSent ?? before, imGroupId)
      // The timeout only makes sense if there are messages to show instead.
      const page = await (oldest ? withTimeout(historyTimeout, older) : older)
      if (page) {
        const fetched = new Set(page.items.map(({ id }) => id))
        const others = stored.filter(({ id }) => !fetched.has(id))
        return { items: [...others, ...page.items], cursor: page.cursor }
      }
    }
    return oldest ? { items: stored, cursor: oldest } : undefined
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
      inAppLogUtil.logError(`agora: Older messages can't be fetched: ${error}`)
      return undefined
    }
  }

  /** True if the conversation's first message is included, so there's nothing older to fetch. */
  private isCompleteHistory(newestFirst: readonly ImMessage[], imGroupId: ImGroupId): boolean {
    const oldest = newestFirst.at(-1)
    if (!oldest) return false
    // The notice about the group's creation is always the first message, so new groups open without a request.
    if (parseMessage(oldest)?.translation?.key === 'create_group_success') return true
    return oldest.id === locator.find(StorageService).storage.get(this.firstMessageKey(imGroupId))
  }

  private saveFirstMessageId(imGroupId: ImGroupId, id: string | undefined): void {
    if (id) locator.find(StorageService).storage.set(this.firstMessageKey(imGroupId), id)
  }

  /** Per user, because each user of this device may have deleted the conversation up to a different message. */
  private firstMessageKey(imGroupId: ImGroupId): string {
    return `firstMessage.${this.client.currentUserId}.${imGroupId}`
  }

  /** Downloads the whole history of a group that the user was added to. */
  async syncMessages(imGroupId: ImGroupId): Promise<void> {
    let before: string | undefined
    do {
      before = (await this.fetchPage(before, imGroupId)).cursor
    } while (before)
  }

  /** Oldest first. Recalls canceled messages that turn up here because the user was added to the group again. */
  private async fetchPage(before: string | undefined, imGroupId: ImGroupId): Promise<ImPage<ImMessage>> {
    const page = await this.client.fetchHistory(imGroupId, before, pageSize)
    this.recallIfCanceled(page.items)
    return page
  }
}
