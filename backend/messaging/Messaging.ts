import { randomUUID } from 'node:crypto'
import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import {
  type Change,
  createImError,
  type FromService,
  type GroupEvent,
  isSignal,
  type Questions,
  type WireConversation,
  type WireGroup,
  type WireMarks,
  type WireMessage,
  type WireNotes,
} from '../../src/platform/im/protocol'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { Store } from '../Store'
import { ImTokens } from './ImTokens'
import { type ConversationState, type Room, Rooms } from './Rooms'
import { type StoredMessage, Timeline, type TimelineEntry } from './Timeline'

/** One person's connection. */
export interface ImSession {
  readonly userId: string
  readonly deviceId: string
  readonly deviceName: string
  /** Has got all there was; from now on it is told at once. */
  isCaughtUp: boolean
  /** Of the pages that it asks for one after the other. */
  paging?: PagingState
  send(text: string): void
  close(): void
}

export interface NewMessage {
  id: string
  groupId: string
  from: string
  event: string
  params: Record<string, string>
  reference?: string
  isNews?: true
  /** Only what is told of the past has its own time. */
  time?: number
}

/** In milliseconds: so long a client may take to replace a lost connection. */
const reconnectTimeout = 60_000
const defaultPageSize = 40
const maxPageSize = 200
/** In letters of its JSON text. */
const maxPageLength = 20_000
/** In milliseconds, from one question to the next. */
const targetPageInterval = 1000
const maxPageFactor = 16
/** Entries looked through for one page at most: a long gap must not keep the others waiting. */
const maxScannedEntries = 20_000

/**
 * The messaging service: rooms, their members, what was said in them, and who is connected. It knows nothing of what
 * the messages mean.
 */
export class Messaging {
  readonly tokens: ImTokens
  /** Completes what a member's app sends into what everybody gets. Throws an `ImError` to refuse it. */
  completeMessage: (draft: NewMessage) => NewMessage = (draft) => draft
  /** What a member's devices are to note with a room. */
  notesOf: (userId: string, roomId: string) => Record<string, string> | undefined = () => undefined
  private readonly timeline: Timeline
  private readonly rooms: Rooms
  private readonly storeId: string
  private readonly sessions = new Map<string, ImSession>()
  /** What was pushed to those who have just lost their connection. */
  private readonly missedPushes = new Map<string, { message: PushMessage; time: number }[]>()
  private readonly listeners = new Set<(message: WireMessage) => void>()

  constructor(private readonly store: Store) {
    this.tokens = new ImTokens(store)
    this.timeline = new Timeline(store)
    this.rooms = new Rooms(store)
    const identity = store.collection<string>('im.identity')
    this.storeId = identity.get('store') ?? randomUUID()
    identity.put('store', this.storeId)
  }

  /**
   * Called with each new message that is stored, whoever wrote it. What a listener stores at once belongs together with
   * the message.
   */
  onMessage(listener: (message: WireMessage) => void): void {
    this.listeners.add(listener)
  }

  // What the back end does

  createRoom(room: Omit<Room, 'members'>): void {
    this.rooms.save({ ...room, members: [] })
  }

  addMembers(roomId: string, userIds: string[], inviter: string, text = ''): void {
    for (const userId of userIds) {
      const room = this.requireRoom(roomId)
      if (room.members.includes(userId)) continue
      this.publishEvent(room, { name: 'memberJoined', userId })
      this.rooms.addMember(room, userId, this.timeline.revision)
      this.publishEvent(this.requireRoom(roomId), { name: 'joined', inviter, text }, [userId])
    }
  }

  /** Whether they go or are sent away. */
  removeMember(roomId: string, userId: string): void {
    const room = this.requireRoom(roomId)
    if (!room.members.includes(userId)) return
    this.rooms.removeMember(room, userId)
    this.publishEvent(this.requireRoom(roomId), { name: 'removed' }, [userId])
    this.publishEvent(this.requireRoom(roomId), { name: 'memberExited', userId })
  }

  updateRoom(roomId: string, change: { name?: string; extension?: string }): void {
    this.rooms.save({ ...this.requireRoom(roomId), ...change })
    this.publishEvent(this.requireRoom(roomId), { name: 'updated' })
  }

  /** Other notes are to be made with the room: the member's next device learns of them. */
  refreshNotes(roomId: string, userId: string): void {
    this.rooms.updateState(userId, roomId, { changedAt: this.timeline.revision })
  }

  destroyRoom(roomId: string): void {
    const room = this.requireRoom(roomId)
    this.rooms.delete(room)
    this.publishEvent(room, { name: 'destroyed' }, room.members)
  }

  /** A draft that was posted before is answered with the message that it became. */
  post(draft: NewMessage): WireMessage {
    const known = this.timeline.message(draft.id)
    if (known) return known
    return this.store.transaction(() => {
      const message = this.timeline.addMessage({ ...draft, time: draft.time ?? Date.now() })
      this.sendToMembers({ revision: message.revision, kind: 'message', message: toWireMessage(message) })
      for (const listener of this.listeners) this.notifyListener(listener, message)
      return message
    })
  }

  /** The message stands and is on its way: whatever else it leads to, its sender must not hear that it was refused. */
  private notifyListener(listener: (message: WireMessage) => void, message: WireMessage): void {
    try {
      listener(message)
    } catch (error) {
      console.error(`What follows from the message ${message.id} failed:`, error)
    }
  }

  /** Reaches who is online now and nobody later. */
  sendSignal(draft: NewMessage): void {
    const message = { ...draft, order: 0, revision: 0, time: Date.now() }
    this.sendTo(
      this.requireRoom(draft.groupId).members.filter((id) => id !== draft.from),
      { tell: 'signal', message },
    )
  }

  /** For the device on which this person is connected, or will be again in a moment. */
  sendPush(userId: string, message: PushMessage): void {
    if (this.sessions.has(userId)) this.sendTo([userId], { tell: 'push', message })
    else this.missedPushes.set(userId, [...this.recentlyMissedPushes(userId), { message, time: Date.now() }])
  }

  private recentlyMissedPushes(userId: string): { message: PushMessage; time: number }[] {
    return (this.missedPushes.get(userId) ?? []).filter(({ time }) => Date.now() - time < reconnectTimeout)
  }

  /** The person hasn't read the message, and has no app open that learns what becomes of it. */
  isUnreadAndOffline(userId: string, { groupId, order }: WireMessage): boolean {
    const readUpTo = this.rooms.stateOf(userId, groupId)?.readUpTo ?? order
    return readUpTo < order && !this.sessions.has(userId)
  }

  message(id: string): StoredMessage | undefined {
    return this.timeline.message(id)
  }

  allMessages(): StoredMessage[] {
    return this.timeline.allMessages()
  }

  messageByReference(reference: string): StoredMessage | undefined {
    return this.timeline.messageByReference(reference)
  }

  /** Newest first. */
  messagesAfter({ groupId, order }: WireMessage): Iterable<StoredMessage> {
    return this.timeline.newestFirst(groupId, Number.POSITIVE_INFINITY, order)
  }

  edit(id: string, params: Record<string, string>): void {
    const message = this.timeline.message(id)
    if (!message || message.isRecalled) return
    this.timeline.updateMessage(message, { params })
    this.sendToMembers({ revision: message.revision, kind: 'message', message: toWireMessage(message) })
  }

  recall(id: string): void {
    const message = this.timeline.message(id)
    if (!message || message.isRecalled) return
    this.timeline.updateMessage(message, { params: {}, isRecalled: true })
    const { revision, groupId } = message
    this.sendToMembers({ revision, kind: 'recall', groupId, messageId: id })
  }

  /** Nothing that was issued to the person until now lets anybody in. */
  signOut(userId: string): void {
    this.tokens.revokeAll(userId)
    this.sessions.get(userId)?.close()
    this.sessions.delete(userId)
    this.missedPushes.delete(userId)
  }

  /** Ends the person's session and memberships, for an account that is deleted. */
  removeUser(userId: string): void {
    this.sendTo([userId], { tell: 'removed' })
    this.signOut(userId)
    for (const room of this.rooms.of(userId)) this.removeMember(room.id, userId)
  }

  // What the clients ask for

  /** The later sign-in keeps the session; the other device is told. */
  connect(session: ImSession, since: number): Questions['login']['answer'] {
    const previous = this.sessions.get(session.userId)
    if (previous && previous.deviceId !== session.deviceId) {
      this.sendTo([session.userId], { tell: 'kicked', deviceName: session.deviceName })
    }
    this.sessions.set(session.userId, session)
    previous?.close()
    for (const { message } of this.recentlyMissedPushes(session.userId))
      this.sendPush(session.userId, message)
    this.missedPushes.delete(session.userId)
    const marks = this.rooms.of(session.userId).flatMap(({ id: groupId }) => {
      const isNew = this.requireState(session.userId, groupId).changedAt >= since
      return isNew ? this.marksFor(session.userId, groupId) : []
    })
    return { storeId: this.storeId, revision: this.timeline.revision, time: Date.now(), marks }
  }

  disconnect(session: ImSession): void {
    if (this.sessions.get(session.userId) === session) this.sessions.delete(session.userId)
  }

  send(
    userId: string,
    { id, groupId, event, params }: Questions['send']['ask'],
  ): Questions['send']['answer'] {
    this.requireState(userId, groupId)
    const known = this.timeline.message(id)
    const isOthers = known && (known.from !== userId || known.groupId !== groupId)
    // Phones know a message by the back end's own id as well: it would take the place of that one. No id means no message.
    if (!id || isOthers || this.timeline.messageByReference(id)) {
      throw new ImError(ImErrorCode.refused, 'This message id is taken')
    }
    if (known) return { known: toWireMessage(known) }
    const draft = this.completeMessage({ id, groupId, event, params, from: userId })
    if (isSignal(draft.event)) this.sendSignal(draft)
    else this.post(draft)
    return {}
  }

  changes(session: ImSession, { since }: Questions['changes']['ask']): Questions['changes']['answer'] {
    const growth = nextPageFactor(session)
    const { items: changes, add } = createPage<Change>(defaultPageSize * growth, growth)
    let until = since
    let scanned = 0
    for (const entry of this.timeline.entriesAfter(since)) {
      const change = this.changeFor(session.userId, entry)
      if (scanned++ === maxScannedEntries || (change && !add(change)))
        return { changes, until, isComplete: false }
      until = entry.revision
    }
    session.isCaughtUp = true
    return { changes, until: this.timeline.revision, isComplete: true }
  }

  conversations(
    userId: string,
    { at, cursor, limit, isPinnedOnly }: Questions['conversations']['ask'],
  ): Questions['conversations']['answer'] {
    const growth = nextPageFactor(this.sessions.get(userId))
    const { items: conversations, add } = createPage<WireConversation>(Math.min(limit, maxPageSize), growth)
    for (const room of this.rooms.of(userId)) {
      if (room.id <= cursor) continue
      const marks = this.requireState(userId, room.id)
      const conversation = this.toWireConversation(userId, room, marks, at)
      if (!conversation || (isPinnedOnly && !marks.isPinned)) continue
      if (!add(conversation)) return { conversations, cursor: conversations.at(-1)!.group.id }
    }
    return { conversations, cursor: '' }
  }

  history(
    userId: string,
    { groupId, before, limit }: Questions['history']['ask'],
  ): Questions['history']['answer'] {
    const { clearedUpTo } = this.requireState(userId, groupId)
    const end = this.timeline.message(before ?? '')?.order ?? Number.POSITIVE_INFINITY
    const { items: messages, add } = createPage<WireMessage>(Math.min(limit, maxPageSize))
    for (const message of this.timeline.newestFirst(groupId, end, clearedUpTo)) {
      if (!add(toWireMessage(message))) return { messages: messages.reverse(), cursor: messages[0]!.id }
    }
    return { messages: messages.reverse(), cursor: '' }
  }

  group(userId: string, groupId: string): Questions['group']['answer'] {
    this.requireState(userId, groupId)
    return { ...toWireGroup(this.requireRoom(groupId)), ...this.notesFor(userId, groupId) }
  }

  mark(userId: string, { groupId, isPinned, readUpTo }: Questions['mark']['ask']): void {
    const marks = this.requireState(userId, groupId)
    const now = this.timeline.revision
    const reached = Math.max(marks.readUpTo, Math.min(readUpTo, now))
    this.rooms.updateState(userId, groupId, { isPinned, readUpTo: reached, changedAt: now })
  }

  read(userId: string, { groupId, upTo }: Questions['read']['ask']): void {
    this.mark(userId, { groupId, isPinned: this.requireState(userId, groupId).isPinned, readUpTo: upTo })
    const others = this.requireRoom(groupId).members.filter((id) => id !== userId)
    this.sendTo(others, { tell: 'read', groupId, userId })
  }

  forget(userId: string, { groupId, withMessages, upTo }: Questions['forget']['ask']): void {
    const end = Math.min(upTo, this.timeline.revision)
    this.mark(userId, { groupId, isPinned: false, readUpTo: end })
    const { hiddenUpTo, clearedUpTo } = this.requireState(userId, groupId)
    this.rooms.updateState(userId, groupId, {
      hiddenUpTo: Math.max(hiddenUpTo, end),
      ...(withMessages && { clearedUpTo: Math.max(clearedUpTo, end) }),
    })
  }

  private toWireConversation(
    userId: string,
    room: Room,
    marks: ConversationState,
    at: number,
  ): WireConversation | undefined {
    let latest: StoredMessage | undefined
    let latestReceived: StoredMessage | undefined
    let unreadCount = 0
    for (const message of this.timeline.newestFirst(room.id, at + 1, marks.clearedUpTo)) {
      latest ??= message
      if (message.from !== userId) {
        latestReceived ??= message
        if (message.order > marks.readUpTo && !message.isNews) unreadCount++
      }
      if (latestReceived && message.order <= marks.readUpTo) break
    }
    if (marks.hiddenUpTo && (latest?.order ?? 0) <= marks.hiddenUpTo) return undefined
    return {
      group: toWireGroup(room),
      isPinned: marks.isPinned,
      readUpTo: marks.readUpTo,
      unreadCount,
      ...this.notesFor(userId, room.id),
      ...(latest && { latest: toWireMessage(latest) }),
      ...(latestReceived && { latestReceived: toWireMessage(latestReceived) }),
    }
  }

  private marksFor(userId: string, groupId: string): WireMarks & WireNotes {
    const { isPinned, readUpTo } = this.requireState(userId, groupId)
    return { groupId, isPinned, readUpTo, ...this.notesFor(userId, groupId) }
  }

  private notesFor(userId: string, roomId: string): WireNotes {
    const notes = this.notesOf(userId, roomId)
    return notes ? { notes } : {}
  }

  private changeFor(userId: string, entry: TimelineEntry): Change | undefined {
    const { revision } = entry
    if ('event' in entry) {
      const { groupId, groupName, event, to } = entry.event
      if (to ? !to.includes(userId) : !this.wasMemberAt(userId, groupId, revision)) return undefined
      // Somebody has added the person anew; for a phone that was away, nothing has ended.
      if (event.name === 'removed' && this.rooms.stateOf(userId, groupId)) return undefined
      const room = this.rooms.get(groupId) ?? { id: groupId, name: groupName, extension: '', members: [] }
      const isThere = event.name === 'joined' && this.rooms.stateOf(userId, groupId)
      const marks = isThere ? { marks: this.marksFor(userId, groupId) } : {}
      return { revision, kind: 'group', event, group: toWireGroup(room), ...marks }
    }
    const { message } = entry
    if (!this.wasMemberAt(userId, message.groupId, revision)) return undefined
    return message.isRecalled
      ? { revision, kind: 'recall', groupId: message.groupId, messageId: message.id }
      : { revision, kind: 'message', message: toWireMessage(message) }
  }

  private wasMemberAt(userId: string, groupId: string, revision: number): boolean {
    const marks = this.rooms.stateOf(userId, groupId)
    return marks !== undefined && revision > marks.joinedAt
  }

  private publishEvent(room: Room, event: GroupEvent, to?: string[]): void {
    const { revision } = this.timeline.addEvent({
      groupId: room.id,
      groupName: room.name,
      event,
      ...(to && { to }),
    })
    const change = { revision, kind: 'group', event, group: toWireGroup(room) } as const
    this.sendChange(to ?? room.members, change)
  }

  private sendToMembers(change: Change & { kind: 'message' | 'recall' }): void {
    const groupId = change.kind === 'message' ? change.message.groupId : change.groupId
    this.sendChange(this.rooms.get(groupId)?.members ?? [], change)
  }

  /** Who is not live yet will find the change in the pages it is asking for. */
  private sendChange(userIds: string[], change: Change): void {
    this.sendTo(
      userIds.filter((id) => this.sessions.get(id)?.isCaughtUp),
      { tell: 'changes', changes: [change] },
    )
  }

  private sendTo(userIds: string[], message: FromService): void {
    const text = JSON.stringify(message)
    for (const userId of userIds) this.sessions.get(userId)?.send(text)
  }

  private requireRoom(id: string): Room {
    const room = this.rooms.get(id)
    if (!room) throw createImError('unknownGroup')
    return room
  }

  private requireState(userId: string, groupId: string): ConversationState {
    const marks = this.rooms.stateOf(userId, groupId)
    if (!marks) throw createImError('unknownGroup')
    return marks
  }
}

interface PagingState {
  /** So much larger than the first one was the last page. */
  factor: number
  requestedAt: number
}

/** Each page costs a way there and back: they grow for as long as they come more quickly than they must. */
function nextPageFactor(session: ImSession | undefined): number {
  const requestedAt = performance.now()
  const last = session?.paging ?? { factor: 1, requestedAt: Number.NEGATIVE_INFINITY }
  const haste = Math.min(targetPageInterval / (requestedAt - last.requestedAt), 2)
  const factor = Math.min(Math.max(last.factor * haste, 1), maxPageFactor)
  if (session) session.paging = { factor, requestedAt }
  return factor
}

/**
 * Takes what a phone on a slow line gets within a few seconds, or `growth` times as much, and at least one. `add` is
 * false for what is too much.
 */
function createPage<T>(size: number, growth = 1) {
  const items: T[] = []
  let length = 0
  const add = (item: T): boolean => {
    length += JSON.stringify(item).length
    if (items.length > 0 && (items.length >= size || length > maxPageLength * growth)) return false
    items.push(item)
    return true
  }
  return { items, add }
}

const toWireGroup = ({ id, name, extension, members }: Room): WireGroup => ({
  id,
  name,
  extension,
  memberCount: members.length,
})

/** What stays with the service is left out. */
const toWireMessage = ({
  id,
  groupId,
  from,
  order,
  revision,
  time,
  event,
  params,
  isNews,
}: StoredMessage): WireMessage => ({
  id,
  groupId,
  from,
  order,
  revision,
  time,
  event,
  params,
  ...(isNews && { isNews }),
})
