import type { Collection, Store } from '../Store'

export interface Room {
  id: string
  name: string
  /** JSON text for the app; the service doesn't read it. */
  extension: string
  members: string[]
}

/** A member's state in a room. All numbers are revisions of the `MessageLog`. */
export interface ConversationState {
  joinedAt: number
  readUpTo: number
  isPinned: boolean
  /** Hidden from the member's list of chats until a newer message arrives. */
  hiddenUpTo: number
  /** The member has deleted all messages up to this revision. */
  clearedUpTo: number
  /** Lets the member's other devices find out that this state is newer than theirs. */
  changedAt: number
}

export class Rooms {
  private readonly rooms: Collection<Room>
  private readonly states: Collection<ConversationState>
  private readonly roomIdsByMember = new Map<string, Set<string>>()

  constructor(store: Store) {
    this.rooms = store.collection('im.rooms')
    this.states = store.collection('im.marks')
    for (const room of this.rooms.all())
      for (const userId of room.members) this.roomIdsOf(userId).add(room.id)
  }

  get(id: string): Room | undefined {
    return this.rooms.get(id)
  }

  /** Sorted by id, so that paging stays consistent while the user joins and leaves groups. */
  ofUser(userId: string): Room[] {
    return [...this.roomIdsOf(userId)].sort().map((id) => this.get(id)!)
  }

  /** Undefined if the user isn't a member. */
  stateOf(userId: string, roomId: string): ConversationState | undefined {
    return this.states.get(`${roomId} ${userId}`)
  }

  updateState(userId: string, roomId: string, change: Partial<ConversationState>): void {
    const state = this.stateOf(userId, roomId)
    if (state) this.states.put(`${roomId} ${userId}`, { ...state, ...change })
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
    const ids = this.roomIdsByMember.get(userId) ?? new Set()
    this.roomIdsByMember.set(userId, ids)
    return ids
  }
}
