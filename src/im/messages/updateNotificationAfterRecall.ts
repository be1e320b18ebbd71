/*
 * Clears the group's notification if nothing unread is left, and otherwise takes the recalled
 * message out of it, with a replacement text only if that message was the newest.
 */
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'
import { pushService } from '../../platform/notifications/pushService'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'

/** Updates the group's notification after a recall, because it shows the newest message and the unread count. */
export async function updateNotificationAfterRecall(client: ImClient, message: ImMessage): Promise<void> {
  const { conversationId: imGroupId, id, order } = message
  const unread = (await client.messages(imGroupId)).filter(({ isRead }) => !isRead)
  if (unread.length === 0) return pushService.clearNotification(imGroupId)
  // With unread orders 5 and 6, a recalled 7 is the newest; an unread 8 makes this false. The
  // recalled message must not be among the unread ones itself, since its order isn't below its
  // own.
  const isNewest = unread.every((other) => other.order < order)
  await pushService.removeRecalledMessage(imGroupId, id, isNewest ? recallNoticeFor(message) : undefined)
}

function recallNoticeFor(message: ImMessage): string {
  const { id, usernick, username } = parseMessage(message)?.sender_user ?? {}
  const remarkName = locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id)
  return S.current.usernameRecalledAMessage(remarkName || usernick || username || '')
}
