import type { Collection, Store } from '../Store'

interface MessageReactions {
  groupId: string
  /** Reaction by user id. Each user can have only one. */
  faces: Record<string, number>
}

/** Reactions to messages, by message id in the messaging service. */
export class Reactions {
  private readonly reactions: Collection<MessageReactions>

  constructor(store: Store) {
    this.reactions = store.collection('votes')
  }

  toggle(groupId: string, messageId: string, userId: string, reaction: number): void {
    const { [userId]: previousReaction, ...others } = this.reactions.get(messageId)?.faces ?? {}
    this.reactions.put(messageId, {
      groupId,
      faces: previousReaction === reaction ? others : { ...others, [userId]: reaction },
    })
  }

  clear(messageId: string): void {
    this.reactions.delete(messageId)
  }

  removeReactionsOfUser(userId: string): void {
    for (const [messageId, messageReactions] of this.reactions.entries()) {
      const { [userId]: reaction, ...faces } = messageReactions.faces
      if (reaction !== undefined) this.reactions.put(messageId, { ...messageReactions, faces })
    }
  }

  ofMessage(messageId: string): [string, number][] {
    return Object.entries(this.reactions.get(messageId)?.faces ?? {})
  }

  counts(messageId: string): { vote_type: string; count: number }[] {
    const counts = new Map<number, number>()
    for (const [, reaction] of this.ofMessage(messageId))
      counts.set(reaction, (counts.get(reaction) ?? 0) + 1)
    return [...counts].map(([reaction, count]) => ({ vote_type: String(reaction), count }))
  }

  ofUser(userId: string, groupId: string): [string, number][] {
    return this.reactions
      .entries()
      .filter(
        ([, messageReactions]) =>
          messageReactions.groupId === groupId && messageReactions.faces[userId] !== undefined,
      )
      .map(([messageId, messageReactions]) => [messageId, messageReactions.faces[userId]!])
  }
}
