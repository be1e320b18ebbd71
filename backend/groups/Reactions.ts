import type { Collection, Store } from '../Store'

interface MessageReactions {
  groupId: string
  /** The face by user id, at most one each. */
  faces: Record<string, number>
}

/** The faces with which people react to messages; the messages go by their ids in the messaging service. */
export class Reactions {
  private readonly reactions: Collection<MessageReactions>

  constructor(store: Store) {
    this.reactions = store.collection('votes')
  }

  toggle(groupId: string, messageId: string, userId: string, face: number): void {
    const { [userId]: held, ...others } = this.reactions.get(messageId)?.faces ?? {}
    this.reactions.put(messageId, { groupId, faces: held === face ? others : { ...others, [userId]: face } })
  }

  clear(messageId: string): void {
    this.reactions.delete(messageId)
  }

  removeUser(userId: string): void {
    for (const [messageId, vote] of this.reactions.entries()) {
      const { [userId]: face, ...faces } = vote.faces
      if (face !== undefined) this.reactions.put(messageId, { ...vote, faces })
    }
  }

  ofMessage(messageId: string): [string, number][] {
    return Object.entries(this.reactions.get(messageId)?.faces ?? {})
  }

  counts(messageId: string): { vote_type: string; count: number }[] {
    const counts = new Map<number, number>()
    for (const [, face] of this.ofMessage(messageId)) counts.set(face, (counts.get(face) ?? 0) + 1)
    return [...counts].map(([face, count]) => ({ vote_type: String(face), count }))
  }

  ofUser(userId: string, groupId: string): [string, number][] {
    return this.reactions
      .entries()
      .filter(([, vote]) => vote.groupId === groupId && vote.faces[userId] !== undefined)
      .map(([messageId, vote]) => [messageId, vote.faces[userId]!])
  }
}
