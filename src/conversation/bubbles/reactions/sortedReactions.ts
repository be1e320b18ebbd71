import type { Vote } from '../../../model/message/Vote'
import { emojiIdFromVoteType } from '../../reactions/votesAfterReactionChange'

/** Returns the reactions with a numeric emoji id, including those of later app versions, sorted by that id. */
export function sortedReactions(votes: readonly Vote[] = []): { id: number; count: number }[] {
  return votes
    .map(({ vote_type = '', count = 0 }) => ({ type: emojiIdFromVoteType(vote_type), count }))
    .filter(({ type }) => /^\d+$/.test(type))
    .map(({ type, count }) => ({ id: Number(type), count }))
    .sort((one, other) => one.id - other.id)
}
