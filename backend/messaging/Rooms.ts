import type { Collection, Store } from '../Store'

export interface Room {
  id: string
  name: string
  /** JSON text for the app; the service doesn't read it. */
  extension: string
  members: string[]
}

/** What one member did with one room; numbers are those of the timeline. */
export interface ConversationState {
  joinedAt: number
  readUpTo: number
  isPinned: boolean
  /** The conversation is off the member's list until something newer comes. */
  hiddenUpTo: number
  /** The member deleted the messages up to here. */
  clearedUpTo: number
  /** For the member's other devices. */
  changedAt: number
}

export class Rooms {
  private readonly rooms: Collection<Room>
  private readonly states: Collection<ConversationState>
  private readonly byMember = new Map<string, Set<string>>()

  constructor(store: Store) {
    this.rooms = store.collection('im.rooms')
    this.states = store.collection('im.marks')
    for (const room of this.rooms.all())
      for (const userId of room.members) this.roomIdsOf(userId).add(room.id)
  }

  get(id: string): Room | undefined {
    return this.rooms.get(id)
  }

  /** By id, so that pages of them stay pages while groups come and go. */
  of(userId: string): Room[] {
    return [...this.roomIdsOf(userId)].sort().map((id) => this.get(id)!)
  }

  /** Only members have marks. */
  stateOf(userId: string, roomId: string): ConversationState | undefined {
    return this.states.get(`${roomId} ${userId}`)
  }

  updateState(userId: string, roomId: string, change: Partial<ConversationState>): void {
    const marks = this.stateOf(userId, roomId)
    if (marks) this.states.put(`${roomId} ${userId}`, { ...marks, ...change })
  }

  save(room: Room): void {
    this.rooms.put(room.id, room)
  }

  addMember(room: Room, userId: string, joinedAt: number): void {
    this.save({ ...room, members: [...room.members, userId] })
    this.roomIdsOf(userId).add(room.id)
    this.states.put(`${room.id} ${userId}`, {
      joinedAt,
      readUpTo: joinedAt,
      isPinned: false,
      hiddenUpTo: 0,
      clearedUpTo: 0,
      changedAt: joinedAt,
    })
  }

  removeMember(room: Room, userId: string): void {
    this.save({ ...room, members: room.members.filter((id) => id !== userId) })
    this.roomIdsOf(userId).delete(room.id)
    this.states.delete(`${room.id} ${userId}`)
  }

  delete(room: Room): void {
    for (const userId of room.members) this.removeMember(this.get(room.id)!, userId)
    this.rooms.delete(room.id)
  }

  private roomIdsOf(userId: string): Set<string> {
    const ids = this.byMember.get(userId) ?? new Set()
    this.byMember.set(userId, ids)
    return ids
  }
}
