import { S } from '../../l10n/S'
import { readMessage } from '../../model/message/readMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'
import { pushService } from '../../platform/notifications/pushService'

/** The notification of a group shows its newest message, and would go on showing one that was taken back. */
export async function takeFromNotification(client: ImClient, message: ImMessage): Promise<void> {
  const { conversationId: imGroupId, order } = message
  const unread = (await client.messages(imGroupId)).filter(({ isRead }) => !isRead)
  if (unread.length === 0) return pushService.clearNotification(imGroupId)
  if (unread.some((other) => other.order > order)) return
  const { usernick, username } = readMessage(message)?.sender_user ?? {}
  const text = S.current.usernameRecalledAMessage(usernick || username || '')
  await pushService.rewordNotification(imGroupId, text)
}
