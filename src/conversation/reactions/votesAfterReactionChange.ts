import type { Vote } from '../../model/message/Vote'
import { type ReactionKey, reactionKeys } from './EmojiHelper'

/** Returns the counts after a user has changed their reaction. Undefined stands for no reaction. */
export function votesAfterReactionChange(
  votes: readonly Vote[] = [],
  from: number | undefined,
  to: number | undefined,
): Vote[] {
  const counts = new Map<string, number>()
  const add = (type: string, count: number) => counts.set(type, (counts.get(type) ?? 0) + count)
  for (const { vote_type, count = 0 } of votes) add(emojiIdFromVoteType(vote_type), count)
  if (from !== undefined) add(String(from), -1)
  if (to !== undefined) counts.set(String(to), Math.max(0, counts.get(String(to)) ?? 0) + 1)
  return [...counts]
    .filter(([type, count]) => count > 0 && !/^-\d+$/.test(type))
    .map(([vote_type, count]) => ({ vote_type, count }))
}

/** Returns the emoji's id. Older messages contain its name instead. */
export function emojiIdFromVoteType(voteType = '0'): string {
  const id = reactionKeys.indexOf(voteType as ReactionKey)
  return id < 0 ? voteType : String(id)
}
