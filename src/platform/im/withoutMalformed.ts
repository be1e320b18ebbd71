/*
 * Passes on a service message after filtering its lists of changes, messages and conversations.
 * Only a signal with an invalid message yields undefined; a list that loses all its entries stays
 * as an empty list, and errors and other events pass through as they are.
 */
import type { Change, FromService, WireConversation, WireMessage } from './protocol'

/**
 * What the service says, without what no device could keep: one damaged message must not hold up the others, which it
 * would do again after each new connection.
 */
export function withoutMalformed(said: FromService): FromService | undefined {
  if ('tell' in said) {
    if (said.tell === 'signal') return isValidMessage(said.message) ? said : undefined
    return said.tell === 'changes' ? { ...said, changes: said.changes.filter(isValidChange) } : said
  }
  if ('error' in said) return said
  // A shallow copy, so that the assignments below don't replace lists in the caller's object.
  const answer = { ...said.answer }
  if ('changes' in answer) answer.changes = answer.changes.filter(isValidChange)
  if ('messages' in answer) answer.messages = answer.messages.filter(isValidMessage)
  if ('conversations' in answer) {
    answer.conversations = answer.conversations.filter(({ group }) => isId(group?.id)).map(withValidMessages)
  }
  return { ...said, answer }
}

const isId = (value: unknown) => typeof value === 'string' && value !== ''

function isValidMessage(message: WireMessage | undefined): boolean {
  const { id, groupId, from, order, params } = message ?? {}
  // `order` must be an exact integer: 7 passes, while 1.5, '7' and 2 ** 53 fail.
  const isPlaced = isId(id) && isId(groupId) && isId(from) && Number.isSafeInteger(order)
  return isPlaced && typeof params === 'object' && params !== null
}

function isValidChange(change: Change): boolean {
  if (!Number.isSafeInteger(change?.revision)) return false
  if (change.kind === 'message') return isValidMessage(change.message)
  if (change.kind === 'recall') return isId(change.messageId) && isId(change.groupId)
  return isId(change.group?.id) && change.event !== undefined
}

function withValidMessages(conversation: WireConversation): WireConversation {
  // Taking both out of `rest` first means that an invalid one ends up as a missing key.
  const { latest, latestReceived, ...rest } = conversation
  return {
    ...rest,
    ...(latest && isValidMessage(latest) && { latest }),
    ...(latestReceived && isValidMessage(latestReceived) && { latestReceived }),
  }
}
