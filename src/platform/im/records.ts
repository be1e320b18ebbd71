import type { ImConversation, ImMessage } from './ImClient'
import type { WireConversation, WireGroup, WireMessage } from './protocol'

/** Unsent messages stand behind all others: their orders begin here. */
export const firstOutboxOrder = 2 ** 52

/** A message as the device keeps it. */
export interface MessageRecord extends WireMessage {
  status: ImMessage['status']
  /** Read by itself, before its conversation was read up to it. */
  isRead?: true
  /** Its place in the outbox; what the service has acknowledged has none. */
  pending?: number
}

export interface ConversationRecord {
  id: string
  group?: WireGroup
  isPinned: boolean
  extension: Record<string, string>
  unreadCount: number
  readUpTo: number
  latest?: MessageRecord | undefined
  /** Only where the latest is the user's own. */
  latestReceived?: MessageRecord | undefined
  /** Pinned or read here, and the service doesn't know yet. */
  untold?: 1
}

/** What was said before the conversation began on this device counts as read. */
export const emptyConversationRecord = (id: string, readUpTo: number): ConversationRecord => ({
  id,
  isPinned: false,
  extension: {},
  unreadCount: 0,
  readUpTo,
})

export function conversationRecordFromWire(
  { group, isPinned, readUpTo, unreadCount, latest, latestReceived, notes }: WireConversation,
  extension: Record<string, string> = {},
): ConversationRecord {
  return {
    id: group.id,
    group,
    isPinned,
    extension: { ...extension, ...notes },
    unreadCount,
    readUpTo,
    ...(latest && { latest: { ...latest, status: 'success' } }),
    ...(latestReceived &&
      latestReceived.id !== latest?.id && { latestReceived: { ...latestReceived, status: 'success' } }),
  }
}

export const isUnread = (message: MessageRecord, userId: string, readUpTo: number) =>
  message.from !== userId && message.order > readUpTo && !message.isRead && !message.isNews

export function messageFromRecord(record: MessageRecord, userId: string, readUpTo: number): ImMessage {
  const { id, groupId, from, order, revision, time, status, event, params } = record
  return {
    id,
    conversationId: groupId,
    from,
    to: groupId,
    order,
    revision,
    chatType: 'group',
    direction: from === userId ? 'send' : 'receive',
    serverTime: time,
    status,
    isRead: !isUnread(record, userId, readUpTo),
    body: { event, params },
  }
}

export function conversationFromRecord(record: ConversationRecord, userId: string): ImConversation {
  const { id, group, isPinned, extension, unreadCount, readUpTo, latest } = record
  const latestReceived = record.latestReceived ?? (latest?.from === userId ? undefined : latest)
  return {
    id,
    type: 'group',
    ...(group && { name: group.name, group }),
    isPinned,
    extension,
    unreadCount,
    ...(latest && { latestMessage: messageFromRecord(latest, userId, readUpTo) }),
    ...(latestReceived && { latestReceivedMessage: messageFromRecord(latestReceived, userId, readUpTo) }),
  }
}
