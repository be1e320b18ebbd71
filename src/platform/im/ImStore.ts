import Dexie, { type DexieOptions, type EntityTable } from 'dexie'
import { ChangeBatch, type Tables } from './ChangeBatch'
import type { ImConversation, ImError, ImMessage } from './ImClient'
import type { ImEvent } from './ImEvent'
import type { Change, WireConversation, WireGroup, WireMarks, WireMessage, WireNotes } from './protocol'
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

/** So many events are kept for the browser's other tabs: one that was asleep for longer has to begin anew. */
const maxStoredEvents = 500

/** Something that has happened to messages or groups, for each tab to tell its app. */
interface EventRecord {
  /** One more than the event before it. */
  number: number
  event: ImEvent
}

/**
 * One person's messages and conversations on this device. What the service tells is taken in whole or not at all,
 * together with the number up to which everything is known: what follows is asked for from there.
 *
 * A conversation's messages are without gaps from the oldest one kept to the newest.
 *
 * Nobody closes it: what is under way when somebody signs out goes to its end, and then the browser does.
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
    // It is deleted with the account: whoever still works with it must not bring it back.
    this.database.on('versionchange', ({ newVersion }) => {
      if (newVersion) return true
      this.database.close()
      return false
    })
  }

  async get<T>(key: string): Promise<T | undefined> {
    return (await this.state.get(key))?.value as T | undefined
  }

  async set(key: string, value: unknown): Promise<void> {
    await this.state.put({ key, value })
  }

  /** Everything up to this number is known here; 0 when nothing is. */
  async seenRevision(): Promise<number> {
    return (await this.get<number>('seen')) ?? 0
  }

  /**
   * The number of the last event that an app has heard of: the next start goes on after it. The last one of all when there
   * was no start before, or when what follows is forgotten by now.
   */
  async lastDeliveredEvent(): Promise<number> {
    const heard = (await this.get<number>('heard')) ?? -1
    const [next] = await this.eventsAfter(heard)
    if (heard >= 0 && (next?.number ?? 0) <= heard + 1) return heard
    return (await this.events.orderBy('number').last())?.number ?? 0
  }

  /** The app in another tab may have heard more. */
  async setLastDeliveredEvent(number: number): Promise<void> {
    await this.runTransaction(async () => {
      if (number > ((await this.get<number>('heard')) ?? -1)) await this.set('heard', number)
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
    let last = ''
    do {
      records = await this.tables.conversations.where('id').above(last).limit(size).toArray()
      last = records.at(-1)?.id ?? last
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
   * Takes in what happened, in order and without gaps; what is known already is passed over. `until` is the number up
   * to which nothing else happened. Resolves to the groups that are not known themselves.
   */
  applyChanges(changes: Change[], until = 0): Promise<string[]> {
    return this.runBatch(async (batch, seen) => {
      await batch.load(
        changes.flatMap((change) => this.storedMessageIds(change)),
        changes.map(groupIdOf),
      )
      let last = seen
      for (const change of changes) {
        if (change.revision <= last) continue
        last = change.revision
        if (change.kind === 'message') batch.applyMessage(change.message)
        else if (change.kind === 'recall') batch.applyRecall(change.messageId)
        else await batch.applyGroupEvent(change)
      }
      await this.set('seen', Math.max(last, until))
    })
  }

  /** Begins with what the service knew at the number `seen`. The outbox and the app's own notes are kept. */
  async resetConversations(conversations: WireConversation[], seen: number): Promise<void> {
    await this.runTransaction(async ({ messages, conversations: table }) => {
      const unsent = await this.outbox()
      const extensions = new Map((await table.toArray()).map(({ id, extension }) => [id, extension]))
      const records = conversations.map((wire) =>
        conversationRecordFromWire(wire, extensions.get(wire.group.id)),
      )
      await messages.clear()
      await table.clear()
      await table.bulkPut(records)
      // Last, so that one which has arrived after all is no longer unsent.
      await messages.bulkPut([...unsent, ...records.flatMap(({ latest }) => latest ?? [])])
      await this.set('seen', seen)
    })
  }

  /** Conversations that the device has keep what it knows of them. */
  addConversations(wires: WireConversation[]): Promise<ImConversation[]> {
    return this.runTransaction(async ({ messages, conversations }) => {
      const known = await conversations.bulkGet(wires.map(({ group }) => group.id))
      const records = wires.map((wire, i) => {
        const record = known[i]
        return record ? { ...record, group: wire.group } : conversationRecordFromWire(wire)
      })
      await conversations.bulkPut(records)
      const latest = records.flatMap(({ latest }, i) => (known[i] || !latest ? [] : latest))
      const present = await messages.bulkGet(latest.map(({ id }) => id))
      await messages.bulkPut(latest.filter((_, i) => !present[i]))
      return records.map((record) => conversationFromRecord(record, this.userId))
    })
  }

  /** A page of the history with what is known here of its messages, whether they are kept or not. */
  async mergeHistory(groupId: string, wires: WireMessage[]): Promise<ImMessage[]> {
    return this.toImMessages(groupId, (await this.mergeWithStored(wires)).records)
  }

  /**
   * Keeps the page that ends before the message `before`, unless it joins on to nothing here: it would leave a gap. It
   * must be fresh: a change of what isn't kept yet is passed over, and never comes again.
   */
  async saveHistory(groupId: string, wires: WireMessage[], before?: string): Promise<void> {
    await this.runTransaction(async ({ messages }) => {
      const { settled, known, records } = await this.mergeWithStored(wires)
      const isWaiting = (_: unknown, i: number) => known[i]?.pending !== undefined
      // Whoever was added to the group anew meanwhile has nothing left of what the page was asked for.
      const joinsOn =
        !before ||
        settled.length < wires.length ||
        known.some((record, i) => record && !isWaiting(record, i)) ||
        (await messages.get(before))
      if (!joinsOn) return
      await messages.bulkPut(records.filter((record, i) => !isWaiting(record, i)))
      // What still waits in the outbox had gone out before: nobody has told.
      const arrived = settled.filter(isWaiting)
      await this.runBatch(async (batch) => {
        const ids = arrived.map(({ id }) => id)
        await batch.load(ids, [groupId])
        for (const wire of arrived) batch.applyMessage(wire)
      })
    })
  }

  /** What was pinned, read and noted on another device; the marks made here that the service doesn't have yet stand. */
  async applyMarks(marks: (WireMarks & WireNotes)[]): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      for (const { groupId, isPinned, readUpTo, notes } of marks) {
        const known = await conversations.get(groupId)
        if (!known) continue
        const record = { ...known, extension: { ...known.extension, ...notes } }
        if (notes) await conversations.put(record)
        if (record.untold || (record.isPinned === isPinned && record.readUpTo >= readUpTo)) continue
        const unreadCount =
          record.readUpTo < readUpTo ? await this.countUnread(groupId, readUpTo) : record.unreadCount
        await conversations.put({
          ...record,
          ...{ isPinned, unreadCount, readUpTo: Math.max(record.readUpTo, readUpTo) },
        })
      }
    })
  }

  async setGroup({ notes, ...group }: WireGroup & WireNotes): Promise<void> {
    await this.tables.conversations.update(group.id, (record) => {
      Object.assign(record, { group, extension: { ...record.extension, ...notes } })
    })
  }

  /** False when the message has gone out already. */
  async addToOutbox({ id, to, from, serverTime, body }: ImMessage): Promise<boolean> {
    let isUnsent = true
    await this.runBatch(async (batch) => {
      const known = await this.tables.messages.get(id)
      isUnsent = !known || known.pending !== undefined
      if (known) return
      const pending = ((await this.tables.messages.orderBy('pending').last())?.pending ?? 0) + 1
      await batch.load([], [to])
      const wire = { id, groupId: to, from, time: serverTime, ...body, revision: 0 }
      batch.put({ ...wire, order: firstOutboxOrder + pending, status: 'progress', pending })
    })
    return isUnsent
  }

  /**
   * The service had the message all along, at a place that this device has passed: it is part of the history now.
   */
  async markDelivered(known: WireMessage): Promise<void> {
    const { id, order } = known
    await this.runBatch(async (batch, seen) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined || order > seen) return
      await batch.load([id], [record.groupId])
      batch.removeDelivered(id, known)
    })
  }

  /** The service doesn't take the message, and never will. One that it has taken stands, whatever it says later. */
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

  /** Nobody waits for it any longer, but it stays in the outbox. Undefined when it has gone out after all. */
  async markFailed(id: string): Promise<ImMessage | undefined> {
    let failed: MessageRecord | undefined
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined) return
      await batch.load([id], [record.groupId])
      failed = { ...record, status: 'fail' }
      batch.put(failed)
    })
    return failed && messageFromRecord(failed, this.userId, 0)
  }

  /** One that has gone out stays, and is what this resolves to. */
  async removeFromOutbox(id: string): Promise<ImMessage | undefined> {
    let sent: MessageRecord | undefined
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record?.pending === undefined) {
        sent = record
        return
      }
      await batch.load([id], [record.groupId])
      batch.delete(id)
    })
    return sent && messageFromRecord(sent, this.userId, 0)
  }

  async delete(id: string): Promise<void> {
    await this.runBatch(async (batch) => {
      const record = await this.tables.messages.get(id)
      if (record) await batch.load([id], [record.groupId])
      batch.delete(id)
    })
  }

  /** What has happened after the number `upTo` stays unread. */
  async markAllRead(groupId: string, upTo = Number.POSITIVE_INFINITY): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      const record = await conversations.get(groupId)
      const readUpTo = Math.min(await this.latestOrder(record), upTo)
      if (!record || record.readUpTo >= readUpTo) return
      const unreadCount = await this.countUnread(groupId, readUpTo)
      await conversations.put({ ...record, unreadCount, readUpTo, untold: 1 })
    })
  }

  /** Marks what is here. What lies between that and the last message read stays unread. Resolves to the newest's number. */
  async markSeen(groupId: string): Promise<number> {
    return this.runTransaction(async ({ conversations }) => {
      const record = await conversations.get(groupId)
      const { unreadCount = 0, readUpTo = 0 } = record ?? {}
      const isWhole = unreadCount === 0 || (await this.messagesInGroup(groupId, 0, readUpTo + 1).first())
      if (isWhole) await this.markAllRead(groupId)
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
      const [record, found] = [await conversations.get(groupId), await messages.bulkGet([...ids])]
      if (!record) return
      const unread = found.filter((message) => message && isUnread(message, this.userId, record.readUpTo))
      if (unread.length === 0) return
      await messages.bulkPut(unread.map((message) => ({ ...message!, isRead: true })))
      const unreadCount = record.unreadCount - unread.length
      await conversations.put({ ...record, unreadCount })
      // Not after this: what arrives then is unread.
      if (unreadCount === 0) await this.markAllRead(groupId)
    })
  }

  async setPinned(groupId: string, isPinned: boolean): Promise<void> {
    await this.changeConversation(groupId, { isPinned, untold: 1 })
  }

  async setExtension(groupId: string, extension: Record<string, string>): Promise<void> {
    await this.changeConversation(groupId, { extension })
  }

  /** Conversations whose marks the service doesn't have yet. */
  unsyncedConversations(): Promise<ConversationRecord[]> {
    return this.tables.conversations.where('untold').equals(1).toArray()
  }

  async markSynced({ id, isPinned, readUpTo }: ConversationRecord): Promise<void> {
    await this.runTransaction(async ({ conversations }) => {
      const record = await conversations.get(id)
      if (record?.isPinned !== isPinned || record.readUpTo !== readUpTo) return
      const { untold: _, ...told } = record
      await conversations.put(told)
    })
  }

  /** What has happened after the number `upTo` stays, and with it the conversation. */
  async deleteConversation(groupId: string, withMessages: boolean, upTo = firstOutboxOrder): Promise<void> {
    await this.runBatch(async (batch) => {
      await batch.load([], [groupId])
      await batch.deleteConversation(groupId, withMessages, upTo)
    })
  }

  async deleteAll(): Promise<void> {
    await this.runTransaction(async ({ messages, conversations }) => {
      await messages.clear()
      await conversations.clear()
      // They hold messages, too.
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

  /** The number of the last message that the conversation has here; the outbox has none yet. */
  private async latestOrder(record: ConversationRecord | undefined): Promise<number> {
    return Math.min(record?.latest?.order ?? 0, await this.seenRevision())
  }

  private async mergeWithStored(wires: WireMessage[]) {
    // Newer ones are on their way as news, and must count as such.
    const seen = await this.seenRevision()
    const settled = wires.filter(({ order }) => order <= seen)
    const known = await this.tables.messages.bulkGet(settled.map(({ id }) => id))
    const records = settled.map((wire, i) => {
      const record = known[i]
      if (record && !record.pending && record.revision >= wire.revision) return record
      return { ...wire, status: 'success', ...(record?.isRead && { isRead: true }) } satisfies MessageRecord
    })
    return { settled, known, records }
  }

  /** What somebody else has just written can't be here yet, and most changes are that. */
  private storedMessageIds(change: Change): string[] {
    if (change.kind === 'group') return []
    if (change.kind === 'recall') return [change.messageId]
    const { id, from, order, revision } = change.message
    return from === this.userId || revision > order ? [id] : []
  }

  /** A tab may be stopped before it tells of what it has taken in: the events are written with it. */
  private async runBatch(work: (batch: ChangeBatch, seen: number) => Promise<void>): Promise<string[]> {
    return this.runTransaction(async (tables) => {
      const seen = await this.seenRevision()
      const batch = new ChangeBatch(tables, this.userId, seen)
      await work(batch, seen)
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
        (await conversations.get(groupId)) ?? emptyConversationRecord(groupId, await this.seenRevision())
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
    // Dexie holds the transaction open over native promises only when the function itself says `async`.
    return this.database.transaction('rw', tables, async () => work(this.tables))
  }
}

const groupIdOf = (change: Change) =>
  change.kind === 'message'
    ? change.message.groupId
    : change.kind === 'group'
      ? change.group.id
      : change.groupId
