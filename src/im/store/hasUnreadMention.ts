import { currentUserId } from '../../core/currentUserId'
import { integer, recordOf, required, text, valueIn } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { readMessage } from '../../model/message/readMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'

const pageSize = 50

/** Neighbouring messages of a conversation among which nobody mentions the user. The next start passes over them. */
const Searched = recordOf({
  /** The place of the newest. */
  newest: required(integer),
  /** The id of the oldest. */
  oldest: required(text),
  /** How many of them were unread. */
  unreadCount: required(integer),
})

const storage = () => locator.find(StorageService).storage

/** Looks for the user through the unread messages of a conversation, from the newest back. */
export async function hasUnreadMention(
  client: ImClient,
  imGroupId: ImGroupId,
  unreadCount: number,
): Promise<boolean> {
  const key = `no-mention-${currentUserId()}-${imGroupId}`
  let before = Searched.read(valueIn(storage().text(key)))
  let newest: number | undefined
  let oldest: string | undefined
  for (let seen = 0; seen < unreadCount; ) {
    const page = await pageBefore(client, imGroupId, oldest)
    const unread = page.filter(({ isRead }) => !isRead)
    // Own messages lie between the unread ones, but hardly a whole page of them.
    if (!page[0] || (page.length === pageSize && unread.length === 0)) return false
    newest ??= unread.at(-1)?.order
    const { newest: known = 0 } = before ?? {}
    const unknown = unread.filter(({ order }) => order > known)
    if (unknown.some(holdsMention)) return true
    seen += unknown.length
    oldest = page[0].id
    if (before && page[0].order <= known) {
      seen += before.unreadCount
      oldest = before.oldest
      before = undefined
    }
    if (!before && newest !== undefined) {
      storage().set(key, JSON.stringify({ newest, oldest, unreadCount: seen }))
    }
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
