import type { ImMessage, ImPage } from '../../platform/im/ImClient'
import type { ImGroupId } from '../group/ids'

/** So many messages fill the screen of a conversation; where they are very short, the next ones come a moment later. */
export const messagesPerScreen = 8

/**
 * How a conversation reaches the other members. Whoever holds the connection registers itself under this class, with
 * an object of its own: `locator.put(GroupMessaging, () => ({ … }))`.
 */
export abstract class GroupMessaging {
  /**
   * Resolves when the service has acknowledged the message, and rejects with an `ImError` when it has not. After
   * `unreachable` the message waits in the outbox and goes out by itself. Its id stands in the payload's
   * `agora_meta_id` at once.
   */
  abstract sendTextMessageMap(imGroupId: ImGroupId, payload: Record<string, unknown>): Promise<ImMessage>
  /** Takes a message back that has not gone out. */
  abstract cancelSend(messageId: string): Promise<void>
  /** Whether the message is on the phone, as all are that were listed, but for those taken back. True if nobody can say. */
  abstract hasMessage(messageId: string): Promise<boolean>
  /** Hurries a message that has not gone out. */
  abstract resendMessage(message: ImMessage): void
  /** The newest messages before the message `before`, newest first. Undefined when there is nothing to be had. */
  abstract fetchHistoryMessages(
    before: string | undefined,
    imGroupId: ImGroupId,
  ): Promise<ImPage<ImMessage> | undefined>
}
