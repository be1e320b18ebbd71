import type { ImMessage, ImPage } from '../../platform/im/ImClient'
import type { ImGroupId } from '../group/ids'

/** Enough to fill the screen. If the messages are very short, the next ones load right after. */
export const messagesPerScreen = 8

/**
 * Sends a conversation's messages and loads its history. The module that owns the connection registers the
 * implementation: `locator.put(GroupMessaging, () => ({ … }))`.
 */
export abstract class GroupMessaging {
  /**
   * Resolves when the service has acknowledged the message, otherwise rejects with an `ImError`. If its code is
   * `unreachable`, the message stays in the outbox and is sent later. Sets `agora_meta_id` in the payload to the
   * message's id synchronously.
   */
  abstract sendTextMessageMap(imGroupId: ImGroupId, payload: Record<string, unknown>): Promise<ImMessage>
  /** Cancels an unsent message. */
  abstract cancelSend(messageId: string): Promise<void>
  /** Whether the message is stored on this device. False for recalled messages, true if the check fails. */
  abstract hasMessage(messageId: string): Promise<boolean>
  /** Retries an unsent message immediately. */
  abstract resendMessage(message: ImMessage): void
  /** Loads the messages before the message with the id `before`, newest first. Undefined if none are available. */
  abstract fetchHistoryMessages(
    before: string | undefined,
    imGroupId: ImGroupId,
  ): Promise<ImPage<ImMessage> | undefined>
}
