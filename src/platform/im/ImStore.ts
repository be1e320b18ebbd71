import Dexie, { type DexieOptions, type EntityTable } from 'dexie'
import { ChangeBatch, type Tables } from './ChangeBatch'
import type { ImConversation, ImError, ImMessage } from './ImClient'
import type { ImEvent } from './ImEvent'
import type {
  Change,
  WireConversation,
  WireConversationState,
  WireGroup,
  WireMessage,
  WireNotes,
} from './protocol'
import {
  type ConversationRecord,
  conversationFromRecord,
  conversationRecordFromWire,
  emptyConversationRecord,
  firstOutboxOrder,
  isUnread,
  type MessageRecord,
  messageFromRecord,
} from './records'

/**
 * Events are kept for the other tabs. A frozen tab that has missed more than these has to reload. Has to be more than one
 * batch of changes can cause, or they would be deleted before any tab has read them.
 */
const maxStoredEvents = 2000

/** An event about messages or groups, which each tab emits to its app. */
interface EventRecord {
  /** Consecutive. */
  number: number
  event: ImEvent
}

/**
 * One user's messages and conversations in IndexedDB. Changes from the service are applied atomically, together with
 * the last synced revision, from which the next sync continues.
 *
 * The messages of a conversation have no gaps between the oldest and the newest one that is stored.
 *
 * The database is never closed explicitly, so that pending writes can finish after a sign-out.
 */
export class ImStore {
  private readonly database: Dexie
  private readonly tables: Tables
  private readonly state
  private readonly events: EntityTable<EventRecord, 'number'>

  constructor(
    readonly userId: string,
    options?: DexieOptions,
  ) {
    this.database = new Dexie(`zorvi-im-${userId}`, options)
    this.database.version(1).stores({
      messages: 'id, [groupId+order], pending',
      conversations: 'id, untold',
      state: 'key',
    })
    this.database.version(2).stores({ events: '++number' })
    this.tables = {
      messages: this.database.table('messages'),
      conversations: this.database.table('conversations'),
    }
    this.state = this.database.table<{ key: string; value: unknown }, string>('state')
    this.events = this.database.table('events')
    // The database is deleted with the account. Pending work must not create it again.
    this.database.on('versionchange', ({ newVersion }) => {
      if (newVersion) return true
      this.database.close()
      return false
    })
  }

  async getValue<T>(key: string): Promise<T | undefined> {
    return (await this.state.get(key))?.value as T | undefined
  }

  async setValue(key: string, value: unknown): Promise<void> {
    await this.state.put({ key, value })
  }

  /** Last synced revision. 0 if nothing is synced yet. */
  async lastSyncedRevision(): Promise<number> {
    return (await this.getValue<number>('seen')) ?? 0
  }

  /**
   * Number of the last event that an app has handled, after which the next start continues. At the first start, or if
   * later events were already deleted, the number of the newest event.
   */
  async lastDeliveredEvent(): Promise<number> {
    const lastDelivered = (await this.getValue<number>('heard')) ?? -1
    const [next] = await this.eventsAfter(lastDelivered)
    const isFirstStart = lastDelivered < 0
    const hasGap = (next?.number ?? 0) > lastDelivered + 1
    if (!isFirstStart && !hasGap) return lastDelivered
    return (await this.events.orderBy('number').last())?.number ?? 0
  }

  /** Never decreases the number, because another tab may have handled more events. */
  async setLastDeliveredEvent(number: number): Promise<void> {
    await this.runTransaction(async () => {
      if (number > ((await this.getValue<number>('heard')) ?? -1)) await this.setValue('heard', number)
    })
  }

  eventsAfter(number: number): Promise<EventRecord[]> {
    return this.events.where('number').above(number).toArray()
  }

  async conversations(ids: readonly string[]): Promise<ImConversation[]> {
    const records = await this.tables.conversations.bulkGet([...ids])
    return records.flatMap((record) => (record ? conversationFromRecord(record, this.userId) : []))
  }

  async *conversationBatches(size = 100): AsyncIterable<ImConversation[]> {
    let records: ConversationRecord[]
    let lastId = ''
    do {
      records = await this.tables.conversations.where('id').above(lastId).limit(size).toArray()
      lastId = records.at(-1)?.id ?? lastId
      yield records.map((record) => conversationFromRecord(record, this.userId))
    } while (records.length === size)
  }

  async conversation(id: string): Promise<ImConversation> {
    return conversationFromRecord(
      (await this.tables.conversations.get(id)) ?? emptyConversationRecord(id, 0),
      this.userId,
    )
  }

  async hasMessage(messageId: string): Promise<boolean> {
    return (await this.tables.messages.get(messageId)) !== undefined
  }

  async messagesBefore(groupId: string, before: string | undefined, limit: number): Promise<ImMessage[]> {
    const end = before === undefined ? Dexie.maxKey : (await this.tables.messages.get(before))?.order
    if (end === undefined) return []
    const records = this.tables.messages
      .where('[groupId+order]')
      .between([groupId, Dexie.minKey], [groupId, end], true, false)
      .reverse()
      .limit(limit)
      .toArray()
    return (await this.toImMessages(groupId, records)).reverse()
  }

  /**
   * Applies changes, which have to be in order and without gaps. Skips those that are known already. `until` is the
   * revision up to which there are no other changes. Resolves to the ids of groups for which group data is missing.
   */
  applyChanges(changes: Change[], until = 0): Promise<string[]> {
    return this.runBatch(async (batch, lastSyncedRevision) => {
      await batch.load(
        changes.flatMap((change) => this.storedMessageIds(change)),
        changes.map(groupIdOf),
      )
      let lastRevision = lastSyncedRevision
      for (const change of changes) {
        if (change.revision <= lastRevision) continue
        lastRevision = change.revision
        if (change.kind === 'message') batch.applyMessage(change.message)
        else if (change.kind === 'recall') batch.applyRecall(change.messageId)
        else await batch.applyGroupEvent(change)
      }
      await this.setValue('seen', Math.max(lastRevision, until))
    })
  }

  /** Replaces all data with the service's state at this revision, except for the outbox and the extensions. */
  async resetConversations(conversations: WireConversation[], revision: number): Promise<void> {
    await this.runTransaction(async ({ messages, conversations: table }) => {
      const unsent = await this.outbox()
      const extensions = new Map((await table.toArray()).map(({ id, extension }) => [id, extension]))
      const records = conversations.map((wire) =>
        conversationRecordFromWire(wire, extensions.get(wire.group.id)),
      )
      await messages.clear()
      await table.clear()
      await table.bulkPut(records)
      // `records` come last, so that they replace unsent messages that have arrived after all.
      await messages.bulkPut([...unsent, ...records.flatMap(({ latest }) => latest ?? [])])
      await this.setValue('seen', revision)
    })
  }

  /** Stores conversations from the service. Of those that are already stored, only updates the group data. */
  addConversations(wireConversations: WireConversation[]): Promise<ImConversation[]> {
    return this.runTransaction(async ({ messages, conversations }) => {
      const known = await conversations.bulkGet(wireConversations.map(({ group }) => group.id))
      const records = wireConversations.map((wire, i) => {
        const record = known[i]
        return record ? { ...record, group: wire.group } : conversationRecordFromWire(wire)
      })
      await conversations.bulkPut(records)
      const latestMessages = records.flatMap(({ latest }, i) => (known[i] || !latest ? [] : latest))
      const storedMessages = await messages.bulkGet(latestMessages.map(({ id }) => id))
      await messages.bulkPut(latestMessages.filter((_, i) => !storedMessages[i]))
      return records.map((record) => conversationFromRecord(record, this.userId))
    })
  }

  /** Returns a page of the history, with the stored version of each message if that is newer. */
  async withNewerStoredVersions(groupId: string, wireMessages: WireMessage[]): Promise<ImMessage[]> {
    return this.toImMessages(groupId, (await this.mergeWithStored(wireMessages)).records)
  }

  /**
   * Stores the page that ends before the message `before`, unless that would leave a gap. The page has to be fresh,
   * because changes to messages that aren't stored yet are skipped and never synced again.
   */
  async saveHistory(groupId: string, wireMessages: WireMessage[], before?: string): Promise<void> {
    await this.runTransaction(async ({ messages }) => {
      const { syncedMessages, known, records } = await this.mergeWithStored(wireMessages)
      const isUnsent = (_: unknown, i: number) => known[i]?.pending !== undefined
      const reachesUnsyncedMessages = syncedMessages.length < wireMessages.length
      const overlapsStoredMessages = known.some((record, i) => record && !isUnsent(record, i))
      // If the user was removed from the group and added again in the meantime, `before` is no longer stored.
      const isContiguous =
        !before || reachesUnsyncedMessages || overlapsStoredMessages || (await messages.get(before))
      if (!isContiguous) return
      await messages.bulkPut(records.filter((record, i) => !isUnsent(record, i)))
      // Messages that are still in the outbox were sent before, but the ack got lost.
      const delivered = syncedMessages.filter(isUnsent)
      await this.runBatch(async (batch) => {
        const ids = delivered.map(({ id }) => id)
        await batch.load(ids, [groupId])
        for (const wire of delivered) batch.applyMessage(wire)
      })
    })
  }

  /** Applies deletions, marks and notes from other devices. Local marks that aren't synced yet take precedence. */
  async applyMarks(marks: WireConversationState[]): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      await this.runBatch(async (batch) => {
        const deletions = marks.filter(({ clearedUpTo }) => clearedUpTo > 0)
        const groupIds = deletions.map(({ groupId }) => groupId)
        await batch.load([], groupIds)
        for (const deletion of deletions) await batch.applyDeletion(deletion)
      })
      for (const { groupId, isPinned, readUpTo, notes } of marks) {
        const known = await conversations.get(groupId)
        if (!known) continue
        const record = { ...known, extension: { ...known.extension, ...notes } }
        if (notes) await conversations.put(record)
        const isUpToDate = record.isPinned === isPinned && record.readUpTo >= readUpTo
        if (record.untold || isUpToDate) continue
        const unreadCount =
          record.readUpTo < readUpTo ? await this.countUnread(groupId, readUpTo) : record.unreadCount
        await conversations.put({
          ...record,
          isPinned,
          unreadCount,
          readUpTo: Math.max(record.readUpTo, readUpTo),
        })
      }
    })
  }

  async setGroup({ notes, ...group }: WireGroup & WireNotes): Promise<void> {
    await this.tables.conversations.update(group.id, (record) => {
      Object.assign(record, { group, extension: { ...record.extension, ...notes } })
    })
  }

  /** Resolves to false if the message was already sent. */
  async addToOutbox({ id, to, from, serverTime, body }: ImMessage): Promise<boolean> {
    let isUnsent = true
    await this.runBatch(async (batch) => {
      const known = await this.tables.messages.get(id)
      isUnsent = !known || known.pending !== undefined
      if (known) return
      const pending = ((await this.tables.messages.orderBy('pending').last())?.pending ?? 0) + 1
      await batch.load([], [to])
      const wire = { id, groupId: to, from, time: serverTime, ...body, revision: 0 }
      batch.putMessage({ ...wire, order: firstOutboxOrder + pending, status: 'progress', pending })
    })
    return isUnsent
  }

  /**
   * Removes a message from the outbox after a late ack: the service had this message before the last sync, so no sync
   * will bring it any more.
   */
  async handleLateAck(known: WireMessage): Promise<void> {
    const { id, order } = known
    await this.runBatch(async (batch, lastSyncedRevision) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined || order > lastSyncedRevision) return
      await batch.load([id], [record.groupId])
      batch.removeDelivered(id, known)
    })
  }

  /** Deletes a message that the service will never accept. Does nothing if it was accepted before. */
  async rejectMessage(id: string, error: ImError): Promise<void> {
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined) return
      await batch.load([id], [record.groupId])
      batch.rejectMessage(record, error)
    })
  }

  outbox(): Promise<MessageRecord[]> {
    return this.tables.messages.orderBy('pending').toArray()
  }

  /** Shows the message as failed, but keeps it in the outbox. Resolves to undefined if it was sent after all. */
  async markFailed(id: string): Promise<ImMessage | undefined> {
    let failed: MessageRecord | undefined
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined) return
      await batch.load([id], [record.groupId])
      failed = { ...record, status: 'fail' }
      batch.putMessage(failed)
    })
    return failed && messageFromRecord(failed, this.userId, 0)
  }

  /** If the message was already sent, keeps it and resolves to it. */
  async removeFromOutbox(id: string): Promise<ImMessage | undefined> {
    let sent: MessageRecord | undefined
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined) {
        sent = record
        return
      }
      await batch.load([id], [record.groupId])
      batch.deleteMessage(id)
    })
    return sent && messageFromRecord(sent, this.userId, 0)
  }

  async deleteMessage(id: string): Promise<void> {
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record) await batch.load([id], [record.groupId])
      batch.deleteMessage(id)
    })
  }

  /** Marks the conversation as read, except for messages after the revision `upTo`. */
  async markAllRead(groupId: string, upTo = Number.POSITIVE_INFINITY): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      const record = await conversations.get(groupId)
      const readUpTo = Math.min(await this.latestOrder(record), upTo)
      if (!record || record.readUpTo >= readUpTo) return
      const unreadCount = await this.countUnread(groupId, readUpTo)
      await conversations.put({ ...record, unreadCount, readUpTo, untold: 1 })
    })
  }

  /** Marks stored messages as read. Unread ones that aren't stored stay unread. Resolves to `latestOrder`. */
  async markStoredRead(groupId: string): Promise<number> {
    return this.runTransaction(async ({ conversations }) => {
      const record = await conversations.get(groupId)
      const { unreadCount = 0, readUpTo = 0 } = record ?? {}
      // Stored messages have no gaps. If a read message is among them, all unread ones are, too.
      const hasAllUnread = unreadCount === 0 || (await this.messagesInGroup(groupId, 0, readUpTo + 1).first())
      if (hasAllUnread) await this.markAllRead(groupId)
      else
        await this.markRead(
          groupId,
          await this.messagesInGroup(groupId, readUpTo + 1, firstOutboxOrder).primaryKeys(),
        )
      return this.latestOrder(record)
    })
  }

  async markRead(groupId: string, ids: readonly string[]): Promise<void> {
    await this.runTransaction(async ({ messages, conversations }) => {
      const [record, storedMessages] = [await conversations.get(groupId), await messages.bulkGet([...ids])]
      if (!record) return
      const unread = storedMessages.filter(
        (message) => message && isUnread(message, this.userId, record.readUpTo),
      )
      if (unread.length === 0) return
      await messages.bulkPut(unread.map((message) => ({ ...message!, isRead: true })))
      const unreadCount = record.unreadCount - unread.length
      await conversations.put({ ...record, unreadCount })
      // Within this transaction, because messages that arrive later are unread.
      if (unreadCount === 0) await this.markAllRead(groupId)
    })
  }

  async setPinned(groupId: string, isPinned: boolean): Promise<void> {
    await this.changeConversation(groupId, { isPinned, untold: 1 })
  }

  async setExtension(groupId: string, extension: Record<string, string>): Promise<void> {
    await this.changeConversation(groupId, { extension })
  }

  /** Conversations whose pinned and read marks the service doesn't have yet. */
  unsyncedConversations(): Promise<ConversationRecord[]> {
    return this.tables.conversations.where('untold').equals(1).toArray()
  }

  async markSynced({ id, isPinned, readUpTo }: ConversationRecord): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      const record = await conversations.get(id)
      // The marks were changed again in the meantime.
      if (record?.isPinned !== isPinned || record.readUpTo !== readUpTo) return
      const { untold: _, ...synced } = record
      await conversations.put(synced)
    })
  }

  /**
   * If there are messages after the revision `upTo`, they stay, and so does the conversation. Unsent messages are
   * deleted with the others.
   */
  async deleteConversation(
    groupId: string,
    { withMessages, upTo = firstOutboxOrder }: { withMessages: boolean; upTo?: number },
  ): Promise<void> {
    await this.runBatch(async (batch) => {
      await batch.load([], [groupId])
      await batch.deleteConversation(groupId, withMessages, upTo)
    })
  }

  async deleteAll(): Promise<void> {
    await this.runTransaction(async ({ messages, conversations }) => {
      await messages.clear()
      await conversations.clear()
      // Events contain messages, too.
      await this.events.clear()
    })
  }

  private messagesInGroup(groupId: string, from: number, to: number) {
    return this.tables.messages.where('[groupId+order]').between([groupId, from], [groupId, to])
  }

  private countUnread(groupId: string, readUpTo: number): Promise<number> {
    const isStillUnread = (message: MessageRecord) => isUnread(message, this.userId, readUpTo)
    return this.messagesInGroup(groupId, readUpTo, firstOutboxOrder).filter(isStillUnread).count()
  }

  /** Order of the latest stored message, or the last synced revision if that message is unsent. */
  private async latestOrder(record: ConversationRecord | undefined): Promise<number> {
    return Math.min(record?.latest?.order ?? 0, await this.lastSyncedRevision())
  }

  private async mergeWithStored(wireMessages: WireMessage[]) {
    // Leave out newer messages: they are about to arrive as changes, and have to count as new then.
    const lastSyncedRevision = await this.lastSyncedRevision()
    const syncedMessages = wireMessages.filter(({ order }) => order <= lastSyncedRevision)
    const known = await this.tables.messages.bulkGet(syncedMessages.map(({ id }) => id))
    const records = syncedMessages.map((wire, i) => {
      const record = known[i]
      // Replace a message that is still in the outbox, too: the service has it, so only its ack got lost.
      if (record && !record.pending && record.revision >= wire.revision) return record
      return { ...wire, status: 'success', ...(record?.isRead && { isRead: true }) } satisfies MessageRecord
    })
    return { syncedMessages, known, records }
  }

  /** Ids that may already be stored. Skips new messages of other members, which are the most common changes. */
  private storedMessageIds(change: Change): string[] {
    if (change.kind === 'group') return []
    if (change.kind === 'recall') return [change.messageId]
    const { id, from, order, revision } = change.message
    const isEdited = revision > order
    return from === this.userId || isEdited ? [id] : []
  }

  /**
   * Runs `work` and saves its changes in one transaction, together with the events, because the tab may be killed
   * before it can emit them. Resolves to the ids of groups for which group data is missing.
   */
  private async runBatch(
    work: (batch: ChangeBatch, lastSyncedRevision: number) => Promise<void>,
  ): Promise<string[]> {
    return this.runTransaction(async (tables) => {
      const lastSyncedRevision = await this.lastSyncedRevision()
      const batch = new ChangeBatch(tables, this.userId, lastSyncedRevision)
      await work(batch, lastSyncedRevision)
      await batch.save()
      for (const event of batch.events) {
        const number = await this.events.add({ event })
        if (number % maxStoredEvents === 0)
          await this.events
            .where('number')
            .below(number - maxStoredEvents)
            .delete()
      }
      return batch.unknownGroups
    })
  }

  private async changeConversation(groupId: string, change: Partial<ConversationRecord>): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      const record =
        (await conversations.get(groupId)) ??
        emptyConversationRecord(groupId, await this.lastSyncedRevision())
      await conversations.put({ ...record, ...change })
    })
  }

  private async toImMessages(
    groupId: string,
    records: MessageRecord[] | PromiseLike<MessageRecord[]>,
  ): Promise<ImMessage[]> {
    const [all, conversation] = await Promise.all([records, this.tables.conversations.get(groupId)])
    return all.map((record) => messageFromRecord(record, this.userId, conversation?.readUpTo ?? 0))
  }

  private runTransaction<T>(work: (tables: Tables) => Promise<T>): Promise<T> {
    const tables = [...Object.values(this.tables), this.state, this.events]
    // Dexie only keeps the transaction open for native promises if this function is declared `async`.
    return this.database.transaction('rw', tables, async () => work(this.tables))
  }
}

const groupIdOf = (change: Change) =>
  change.kind === 'message'
    ? change.message.groupId
    : change.kind === 'group'
      ? change.group.id
      : change.groupId
