import { currentUserId } from '../../core/currentUserId'
import { integer } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'

const pageSize = 50
/** Own messages lie between the unread ones, but hardly so many in a row. */
const maxConsecutiveRead = 50

const storage = () => locator.find(StorageService).storage

/**
 * Looks for the user through the unread messages of a conversation, from the newest back: through those of the phone, and
 * where these don't suffice and `mayFetch` is set, through one page of the service. Rejects if that can't be had.
 */
export async function hasUnreadMention(
  client: ImClient,
  imGroupId: ImGroupId,
  mayFetch: boolean,
): Promise<boolean> {
  const key = `no-mention-${currentUserId()}-${imGroupId}`
  /** The place of the newest message that was looked at before: nothing was found there, nor in those before it. */
  const searched = integer.read(storage().get(key)) ?? 0
  let newest = 0
  let left: number | undefined
  for await (const message of unreadMessages(pages(client, imGroupId, mayFetch))) {
    if (message.order <= searched) break
    if (mentionsCurrentUser(message)) return true
    newest ||= message.order
    // Not before: what arrives at a start may be among the messages sooner than anybody has counted it.
    left ??= (await client.conversation(imGroupId)).unreadCount
    if (--left <= 0) break
  }
  if (newest > 0) storage().set(key, newest)
  return false
}

async function* unreadMessages(pages: AsyncIterable<ImMessage[]>): AsyncIterable<ImMessage> {
  let readInARow = 0
  for await (const page of pages) {
    for (const message of page.toReversed()) {
      readInARow = message.isRead ? readInARow + 1 : 0
      if (readInARow === maxConsecutiveRead) return
      if (!message.isRead) yield message
    }
  }
}

/** A new phone has only the newest message. Of all the others, most are never opened there. */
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
  // Most messages don't hold the id at all, and needn't be decoded.
  const holdsId = Object.values(message.body.params).some((text) => text.includes(currentUserId()))
  return holdsId && (parseMessage(message)?.mentionMe ?? false)
}
