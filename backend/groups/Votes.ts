/*
 * Stores one record per message with the face each user chose, and answers questions about it by
 * message or by person. The group id is kept in the record because a message id alone doesn't tell
 * which group a person's votes belong to.
 */
import type { Collection, Store } from '../Store'

interface Vote {
  groupId: string
  /** The face by user id, at most one each. */
  faces: Record<string, number>
}

/** The faces with which people react to messages; the messages go by their ids in the messaging service. */
export class Votes {
  private readonly votes: Collection<Vote>

  constructor(store: Store) {
    this.votes = store.collection('votes')
  }

  toggle(groupId: string, messageId: string, userId: string, face: number): void {
    const { [userId]: held, ...others } = this.votes.get(messageId)?.faces ?? {}
    // With face 3 held, sending 3 removes the entry, while sending 5 replaces it with 5.
    this.votes.put(messageId, { groupId, faces: held === face ? others : { ...others, [userId]: face } })
  }

  forget(messageId: string): void {
    this.votes.delete(messageId)
  }

  forgetPerson(userId: string): void {
    for (const [messageId, vote] of this.votes.entries()) {
      const { [userId]: face, ...faces } = vote.faces
      // Comparing with undefined keeps a face numbered 0 from counting as no vote.
      if (face !== undefined) this.votes.put(messageId, { ...vote, faces })
    }
  }

  on(messageId: string): [string, number][] {
    return Object.entries(this.votes.get(messageId)?.faces ?? {})
  }

  counts(messageId: string): { vote_type: string; count: number }[] {
    const counts = new Map<number, number>()
    for (const [, face] of this.on(messageId)) counts.set(face, (counts.get(face) ?? 0) + 1)
    return [...counts].map(([face, count]) => ({ vote_type: String(face), count }))
  }

  /**
   * Goes through the votes of all groups, as records are keyed by message.
   */
  of(userId: string, groupId: string): [string, number][] {
    return this.votes
      .entries()
      .filter(([, vote]) => vote.groupId === groupId && vote.faces[userId] !== undefined)
      .map(([messageId, vote]) => [messageId, vote.faces[userId]!])
  }
}
