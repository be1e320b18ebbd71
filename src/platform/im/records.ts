import type { ImConversation, ImMessage } from './ImClient'
import type { WireConversation, WireGroup, WireMessage } from './protocol'

/** Unsent messages get orders above this one, so that they come after all others. */
export const firstOutboxOrder = 2 ** 52

/** A message as it is stored on this device. */
export interface MessageRecord extends WireMessage {
  status: ImMessage['status']
  /** Marked as read individually, while earlier messages in the conversation may be unread. */
  isRead?: true
  /** Position in the outbox. Missing once the service has acknowledged the message. */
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
  /** Latest message of another member. Only set if `latest` is the user's own. */
  latestReceived?: MessageRecord | undefined
  /** Set if the pinned or read state was changed on this device, and the service doesn't know yet. */
  untold?: 1
}

/** Creates a conversation that this device doesn't have yet. Messages up to `readUpTo` count as read. */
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
