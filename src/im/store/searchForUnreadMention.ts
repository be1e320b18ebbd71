import { currentUserId } from '../../core/currentUserId'
import { integer } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'

const pageSize = 50
/** After this many read messages in a row, the search ends. Fewer may be the user's own, between unread ones. */
const maxConsecutiveRead = 50

const storage = () => locator.find(StorageService).storage

/**
 * Searches the unread messages of a conversation for a mention of the user, newest first. If this device has too few
 * and `mayFetch` is true, fetches one page from the service. Rejects if that fails.
 */
export async function searchForUnreadMention(
  client: ImClient,
  imGroupId: ImGroupId,
  mayFetch: boolean,
): Promise<boolean> {
  const key = `no-mention-${currentUserId()}-${imGroupId}`
  /** `order` of the newest message in an earlier search. Neither that nor any older message mentions the user. */
  const searchedUpTo = integer.read(storage().get(key)) ?? 0
  let newestOrder = 0
  let remainingUnread: number | undefined
  for await (const message of unreadMessages(pages(client, imGroupId, mayFetch))) {
    if (message.order <= searchedUpTo) break
    if (mentionsCurrentUser(message)) return true
    newestOrder ||= message.order
    // Read only now, because messages that arrive at startup can be stored before they're counted as unread.
    remainingUnread ??= (await client.conversation(imGroupId)).unreadCount
    remainingUnread--
    if (remainingUnread <= 0) break
  }
  const hasFoundAllUnread = remainingUnread !== undefined && remainingUnread <= 0
  // Without fetching, older messages that aren't on this device may still mention the user.
  const hasSearchedAll = mayFetch || hasFoundAllUnread
  if (newestOrder > 0 && hasSearchedAll) storage().set(key, newestOrder)
  return false
}

/** Yields the unread messages, newest first, until there are too many read ones in a row. */
async function* unreadMessages(pages: AsyncIterable<ImMessage[]>): AsyncIterable<ImMessage> {
  let consecutiveRead = 0
  for await (const page of pages) {
    for (const message of page.toReversed()) {
      consecutiveRead = message.isRead ? consecutiveRead + 1 : 0
      if (consecutiveRead === maxConsecutiveRead) return
      if (!message.isRead) yield message
    }
  }
}

/**
 * Yields the stored messages, newest page first, and then one fetched page, because a new device only has the newest
 * message of each group.
 */
async function* pages(client: ImClient, imGroupId: ImGroupId, mayFetch: boolean): AsyncIterable<ImMessage[]> {
  let before: string | undefined
  for (;;) {
    const page = await client.messages(imGroupId, before, pageSize)
    if (!page[0]) break
    yield page
    before = page[0].id
  }
  if (mayFetch) yield (await client.fetchHistory(imGroupId, before, pageSize)).items
}

function mentionsCurrentUser(message: ImMessage): boolean {
  // Most messages don't contain the id, so there's no need to parse them.
  const containsUserId = Object.values(message.body.params).some((text) => text.includes(currentUserId()))
  return containsUserId && (parseMessage(message)?.mentionMe ?? false)
}
