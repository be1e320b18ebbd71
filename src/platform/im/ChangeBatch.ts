import Dexie, { type EntityTable } from 'dexie'
import type { ImError } from './ImClient'
import type { ImEvent } from './ImEvent'
import type { Change, WireConversationState, WireMessage } from './protocol'
import {
  type ConversationRecord,
  emptyConversationRecord,
  firstOutboxOrder,
  isUnread,
  type MessageRecord,
  messageFromRecord,
} from './records'

export interface Tables {
  messages: EntityTable<MessageRecord, 'id'>
  conversations: EntityTable<ConversationRecord, 'id'>
}

/**
 * Applies changes to messages and conversations in memory, between one bulk read and one bulk write, and collects the
 * events to emit. Only valid within one transaction.
 */
export class ChangeBatch {
  readonly events: ImEvent[] = []
  private readonly messages = new Map<string, MessageRecord>()
  private readonly conversations = new Map<string, ConversationRecord>()
  private readonly changedMessages = new Set<string>()
  private readonly deletedMessages = new Set<string>()
  private readonly changedConversations = new Set<string>()
  /** Conversations whose latest message has to be looked up again. */
  private readonly staleConversations = new Set<string>()
  /** Revisions at which the user has joined groups, by group id. */
  private readonly joinRevisions = new Map<string, number>()

  constructor(
    private readonly tables: Tables,
    private readonly userId: string,
    /** Last revision that was synced before this batch. */
    private readonly lastSyncedRevision: number,
  ) {}

  async load(messageIds: string[], groupIds: Iterable<string>): Promise<void> {
    const messages = await this.tables.messages.bulkGet(messageIds)
    for (const message of messages) if (message) this.messages.set(message.id, message)
    const conversations = await this.tables.conversations.bulkGet([...new Set(groupIds)])
    for (const conversation of conversations) {
      if (conversation) this.conversations.set(conversation.id, conversation)
    }
  }

  /** Ids of changed conversations for which there is no group data yet. */
  get unknownGroups(): string[] {
    return [...this.changedConversations].filter((id) => !this.conversations.get(id)?.group)
  }

  /** Adds or replaces a message, and updates the latest messages of its conversation. */
  putMessage(message: MessageRecord): void {
    const { id, groupId, order } = message
    // A message that leaves the outbox moves up, before others that are still in there.
    if (this.messages.get(id)?.pending && !message.pending) this.staleConversations.add(groupId)
    this.messages.set(id, message)
    this.changedMessages.add(id)

    const conversation = this.editConversation(groupId)
    const { latest, latestReceived } = conversation
    const isLatest = !latest || latest.id === id || latest.order < order
    // `latestReceived` is only set while `latest` is the user's own message.
    if (isLatest) {
      conversation.latest = message
      if (!this.isOwn(message)) conversation.latestReceived = undefined
      else if (latest && !this.isOwn(latest)) conversation.latestReceived = latest
    } else if (!this.isOwn(message) && this.isOwn(latest) && (latestReceived?.order ?? 0) <= order) {
      conversation.latestReceived = message
    }
  }

  deleteMessage(id: string): MessageRecord | undefined {
    const message = this.messages.get(id)
    if (!message) return undefined
    this.messages.delete(id)
    this.changedMessages.delete(id)
    this.deletedMessages.add(id)
    const conversation = this.conversations.get(message.groupId)
    if (!conversation) return message
    if (isUnread(message, this.userId, conversation.readUpTo))
      this.editConversation(message.groupId).unreadCount--
    if (conversation.latest?.id === id || conversation.latestReceived?.id === id) {
      this.staleConversations.add(message.groupId)
    }
    return message
  }

  /** Applies a new or changed message from the service. For messages in the outbox, that is the ack. */
  applyMessage(message: WireMessage): void {
    const known = this.messages.get(message.id)
    const isDelivered = known && !known.pending
    if (isDelivered && known.revision >= message.revision) return
    const record: MessageRecord = { ...message, status: 'success', ...(known?.isRead && { isRead: true }) }
    const lastHistoryOrder = this.joinRevisions.get(message.groupId) ?? this.lastSyncedRevision
    const belongsToHistory = !known && message.order <= lastHistoryOrder
    if (belongsToHistory) {
      // Don't store the message, because that would leave a gap after it.
      this.emit({ kind: 'chat', name: 'olderMessageChanged', args: [this.toImMessage(record)] })
      return
    }
    this.putMessage(record)
    if (isDelivered) {
      this.emit({
        kind: 'chat',
        name: 'messageContentChanged',
        args: [this.toImMessage(record), message.from, message.time],
      })
      return
    }
    const conversation = this.editConversation(message.groupId)
    if (isUnread(record, this.userId, conversation.readUpTo)) conversation.unreadCount++
    if (known) this.emit({ kind: 'send', name: 'success', args: [message.id, this.toImMessage(record)] })
    // Report consecutive messages in one event.
    const lastEvent = this.events.at(-1)
    if (lastEvent?.name === 'messagesReceived') lastEvent.args[0].push(this.toImMessage(record))
    else this.emit({ kind: 'chat', name: 'messagesReceived', args: [[this.toImMessage(record)]] })
  }

  /** Deletes a message that the service has, and reports it as sent if it was in the outbox. Returns the message. */
  removeDelivered(id: string, known?: WireMessage): MessageRecord | undefined {
    const message = this.deleteMessage(id)
    if (!message?.pending) return message
    const sent: MessageRecord = { ...message, ...known, status: 'success' }
    this.emit({ kind: 'send', name: 'success', args: [id, this.toImMessage(sent)] })
    // Open conversations wait for the message to come back, but this one won't arrive as a change any more.
    if (known) this.emit({ kind: 'chat', name: 'messagesReceived', args: [[this.toImMessage(sent)]] })
    return sent
  }

  rejectMessage(message: MessageRecord, { code, description }: ImError): void {
    this.deleteMessage(message.id)
    this.emit({
      kind: 'send',
      name: 'error',
      args: [message.id, this.toImMessage(message), { code, description }],
    })
  }

  applyRecall(id: string): void {
    const message = this.removeDelivered(id)
    if (message) this.emit({ kind: 'chat', name: 'messagesRecalled', args: [[this.toImMessage(message)]] })
  }

  async applyGroupEvent({ group, event, revision, marks }: Change & { kind: 'group' }): Promise<void> {
    const { id } = group
    // The name that the user last saw. The group may have been renamed just before they were removed.
    const knownName = this.conversations.get(id)?.group?.name ?? group.name
    if (event.name === 'removed' || event.name === 'destroyed') await this.clearGroup(id)
    if (event.name === 'joined') {
      // Messages from before the user joined are never synced. Delete those of an earlier membership, to avoid a gap.
      await this.clearGroup(id)
      this.joinRevisions.set(id, revision)
      const { isPinned = false, readUpTo = 0, notes = {} } = marks ?? {}
      const syncedState = { isPinned, readUpTo: Math.max(readUpTo, revision), extension: notes }
      Object.assign(this.editConversation(id), syncedState)
      this.staleConversations.add(id)
    }
    const conversation = this.conversations.get(id)
    if (conversation) this.editConversation(id).group = group

    if (event.name === 'joined') {
      this.emit({ kind: 'group', name: 'invitationAutoAccepted', args: [id, event.inviter, event.text] })
    } else if (event.name === 'removed')
      this.emit({ kind: 'group', name: 'userRemoved', args: [id, knownName] })
    else if (event.name === 'destroyed')
      this.emit({ kind: 'group', name: 'destroyed', args: [id, knownName] })
    else if (event.name === 'updated') {
      this.emit({ kind: 'group', name: 'specificationUpdated', args: [group] })
    } else this.emit({ kind: 'group', name: event.name, args: [id, event.userId] })
  }

  /**
   * If there are messages after the revision `upTo`, they stay, and so does the conversation. Unsent messages are
   * deleted with the others.
   */
  async deleteConversation(groupId: string, withMessages: boolean, upTo: number): Promise<void> {
    const { group, readUpTo = 0, extension = {} } = this.conversations.get(groupId) ?? {}
    this.conversations.delete(groupId)
    await this.tables.conversations.delete(groupId)
    if (withMessages) {
      await this.messagesInGroup(groupId, Dexie.minKey, upTo + 1).delete()
      await this.messagesInGroup(groupId, firstOutboxOrder).delete()
    }
    const newerMessages = await this.messagesInGroup(groupId, upTo + 1, firstOutboxOrder).toArray()
    if (newerMessages.length === 0) return
    const conversation = this.editConversation(groupId)
    conversation.extension = extension
    conversation.readUpTo = Math.max(readUpTo, upTo)
    conversation.unreadCount = newerMessages.filter((message) =>
      isUnread(message, this.userId, conversation.readUpTo),
    ).length
    if (group) conversation.group = group
    this.staleConversations.add(groupId)
  }

  /** Deletes what the user has deleted on another device. Unsent messages stay, and so does their conversation. */
  async applyDeletion({ groupId, clearedUpTo, isDeleted }: WireConversationState): Promise<void> {
    const deletedCount = await this.messagesInGroup(groupId, Dexie.minKey, clearedUpTo + 1).delete()
    const hasUnsent = (await this.messagesInGroup(groupId, firstOutboxOrder).count()) > 0
    if (isDeleted && !hasUnsent) {
      this.conversations.delete(groupId)
      await this.tables.conversations.delete(groupId)
    } else if (deletedCount > 0 && this.conversations.has(groupId)) this.staleConversations.add(groupId)
  }

  async save(): Promise<void> {
    const { messages, conversations } = this.tables
    await messages.bulkPut([...this.changedMessages].map((id) => this.messages.get(id)!))
    await messages.bulkDelete([...this.deletedMessages])
    for (const id of this.staleConversations) await this.findLatest(this.editConversation(id))
    await conversations.bulkPut([...this.changedConversations].map((id) => this.conversations.get(id)!))
    this.changedMessages.clear()
    this.deletedMessages.clear()
    this.staleConversations.clear()
  }

  private async findLatest(conversation: ConversationRecord): Promise<void> {
    const newestFirst = () => this.messagesInGroup(conversation.id).reverse()
    conversation.latest = await newestFirst().first()
    conversation.latestReceived = undefined
    if (!conversation.latest || !this.isOwn(conversation.latest)) return
    conversation.latestReceived = await newestFirst()
      .filter((message) => !this.isOwn(message))
      .first()
  }

  private isOwn({ from }: MessageRecord): boolean {
    return from === this.userId
  }

  /**
   * Deletes the group's messages and conversation from this device, except for the outbox: the service may have
   * accepted those messages, for example if the user was added again. Saves first, so that messages from this batch are
   * deleted, too.
   */
  private async clearGroup(groupId: string): Promise<void> {
    await this.save()
    await this.messagesInGroup(groupId, Dexie.minKey, firstOutboxOrder).delete()
    await this.tables.conversations.delete(groupId)
    for (const [id, message] of this.messages) {
      if (message.groupId === groupId && !message.pending) this.messages.delete(id)
    }
    this.conversations.delete(groupId)
    this.changedConversations.delete(groupId)
  }

  private messagesInGroup(groupId: string, from: unknown = Dexie.minKey, to: unknown = Dexie.maxKey) {
    return this.tables.messages.where('[groupId+order]').between([groupId, from], [groupId, to])
  }

  /** Returns the conversation for changes, which `save` then writes. */
  private editConversation(id: string): ConversationRecord {
    const conversation = this.conversations.get(id) ?? emptyConversationRecord(id, this.lastSyncedRevision)
    this.conversations.set(id, conversation)
    this.changedConversations.add(id)
    return conversation
  }

  private toImMessage(message: MessageRecord) {
    return messageFromRecord(message, this.userId, this.conversations.get(message.groupId)?.readUpTo ?? 0)
  }

  private emit(event: ImEvent): void {
    this.events.push(event)
  }
}
