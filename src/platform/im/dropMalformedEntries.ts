/*
 * Checks parsed service data entry by entry and returns it without the entries that fail. Pushed
 * events are told apart by `tell`, whereas a response doesn't name its request, so its lists are
 * found by their keys. Filtering works on copies and leaves the input unchanged.
 */
import type { Change, FromService, WireConversation, WireMessage } from './protocol'

/**
 * Removes records that can't be stored because they are malformed. Otherwise a single one would block the sync, again
 * and again after each reconnect.
 */
export function dropMalformedEntries(data: FromService): FromService | undefined {
  if ('tell' in data) {
    if (data.tell === 'signal') return isValidMessage(data.message) ? data : undefined
    return data.tell === 'changes' ? { ...data, changes: data.changes.filter(isValidChange) } : data
  }
  if ('error' in data) return data
  const answer = { ...data.answer }
  if ('changes' in answer) answer.changes = answer.changes.filter(isValidChange)
  if ('messages' in answer) answer.messages = answer.messages.filter(isValidMessage)
  if ('conversations' in answer) {
    // A bad group ID costs the whole conversation, but a bad latest message only itself.
    answer.conversations = answer.conversations.filter(({ group }) => isId(group?.id)).map(withValidMessages)
  }
  return { ...data, answer }
}

const isId = (value: unknown) => typeof value === 'string' && value !== ''

function isValidMessage(message: WireMessage | undefined): boolean {
  // The fallback makes null or undefined fail the ID checks instead of throwing here.
  const { id, groupId, from, order, params } = message ?? {}
  const hasValidIds = isId(id) && isId(groupId) && isId(from) && Number.isSafeInteger(order)
  return hasValidIds && typeof params === 'object' && params !== null
}

function isValidChange(change: Change): boolean {
  if (!Number.isSafeInteger(change?.revision)) return false
  if (change.kind === 'message') return isValidMessage(change.message)
  if (change.kind === 'recall') return isId(change.messageId) && isId(change.groupId)
  // Any kind other than the two above is checked as a group change.
  return isId(change.group?.id) && change.event !== undefined
}

function withValidMessages(conversation: WireConversation): WireConversation {
  const { latest, latestReceived, ...rest } = conversation
  return {
    ...rest,
    ...(latest && isValidMessage(latest) && { latest }),
    ...(latestReceived && isValidMessage(latestReceived) && { latestReceived }),
  }
}
