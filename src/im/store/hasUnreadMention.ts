import { currentUserId } from '../../core/currentUserId'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { readMessage } from '../../model/message/readMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'

const pageSize = 50

/** Looks for the user through the unread messages of a conversation, from the newest back. */
export async function hasUnreadMention(
  client: ImClient,
  conversationId: string,
  unreadCount: number,
): Promise<boolean> {
  const { storage } = locator.find(StorageService)
  let oldest: string | undefined
  for (let seen = 0; seen < unreadCount; seen += pageSize) {
    const size = Math.min(pageSize, unreadCount - seen)
    const page = await client.messages(conversationId, oldest, size)
    if (!page[0]) return false
    oldest = page[0].id
    storage.set(`${conversationId}@startMsgId`, oldest)
    if (page.some((message) => !message.isRead && holdsMention(message))) return true
    if (page.length < size) return false
  }
  return false
}

function holdsMention(message: ImMessage): boolean {
  // Most messages don't hold the id at all, and needn't be decoded.
  const holdsId = Object.values(message.body.params).some((text) => text.includes(currentUserId()))
  return holdsId && (readMessage(message)?.mentionMe ?? false)
}
