import { currentUserId } from '../../core/currentUserId'
import { integer } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { readMessage } from '../../model/message/readMessage'
import type { ImClient, ImMessage } from '../../platform/im/ImClient'

const pageSize = 50
/** Own messages lie between the unread ones, but hardly so many in a row. */
const mostReadInARow = 50

const storage = () => locator.find(StorageService).storage

/** Looks for the user through the unread messages of a conversation, from the newest back. Rejects if some can't be had. */
export async function hasUnreadMention(client: ImClient, imGroupId: ImGroupId): Promise<boolean> {
  const key = `no-mention-${currentUserId()}-${imGroupId}`
  /** The place of the newest message that was looked at before: nothing was found there, nor in those before it. */
  const searched = integer.read(storage().get(key)) ?? 0
  let newest = 0
  let left: number | undefined
  for await (const message of unreadMessages(client, imGroupId)) {
    if (message.order <= searched) break
    if (holdsMention(message)) return true
    newest ||= message.order
    // Not before: what arrives at a start may be among the messages sooner than anybody has counted it.
    left ??= (await client.conversation(imGroupId)).unreadCount
    if (--left <= 0) break
  }
  if (newest > 0) storage().set(key, newest)
  return false
}

async function* unreadMessages(client: ImClient, imGroupId: ImGroupId): AsyncIterable<ImMessage> {
  let readInARow = 0
  let page = await pageBefore(client, imGroupId)
  while (page[0]) {
    for (const message of page.toReversed()) {
      readInARow = message.isRead ? readInARow + 1 : 0
      if (readInARow === mostReadInARow) return
      if (!message.isRead) yield message
    }
    page = await pageBefore(client, imGroupId, page[0].id)
  }
}

/** A new phone has only the newest message, and the service all others. */
async function pageBefore(client: ImClient, imGroupId: ImGroupId, before?: string): Promise<ImMessage[]> {
  const kept = await client.messages(imGroupId, before, pageSize)
  return kept.length > 0 ? kept : (await client.fetchHistory(imGroupId, before, pageSize)).items
}

function holdsMention(message: ImMessage): boolean {
  // Most messages don't hold the id at all, and needn't be decoded.
  const holdsId = Object.values(message.body.params).some((text) => text.includes(currentUserId()))
  return holdsId && (readMessage(message)?.mentionMe ?? false)
}
