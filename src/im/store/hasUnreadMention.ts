import { currentUserId } from '../../core/currentUserId'
import type { ImGroupId } from '../../model/group/ids'
import { readMessage } from '../../model/message/readMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'

const pageSize = 50
/** Own messages lie between the unread ones, but hardly so many. */
const mostOwn = 50

/** Looks for the user through the unread messages of a conversation, from the newest back. */
export async function hasUnreadMention(
  client: ImClient,
  imGroupId: ImGroupId,
  unreadCount: number,
): Promise<boolean> {
  let oldest: string | undefined
  let readInARow = 0
  for (let seen = 0; seen < unreadCount; ) {
    const page = await pageBefore(client, imGroupId, oldest)
    const unread = page.filter(({ isRead }) => !isRead)
    if (unread.some(holdsMention)) return true
    readInARow = unread.length > 0 ? 0 : readInARow + page.length
    if (!page[0] || readInARow >= mostOwn) return false
    seen += unread.length
    oldest = page[0].id
  }
  return false
}

/** A new phone has only the newest message, and the service all others. */
async function pageBefore(client: ImClient, imGroupId: ImGroupId, before?: string): Promise<ImMessage[]> {
  const kept = await client.messages(imGroupId, before, pageSize)
  if (kept.length > 0 || !client.isConnected) return kept
  return (await client.fetchHistory(imGroupId, before, pageSize)).items
}

function holdsMention(message: ImMessage): boolean {
  // Most messages don't hold the id at all, and needn't be decoded.
  const holdsId = Object.values(message.body.params).some((text) => text.includes(currentUserId()))
  return holdsId && (readMessage(message)?.mentionMe ?? false)
}
