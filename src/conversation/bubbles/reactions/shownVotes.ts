import type { Vote } from '../../../model/message/Vote'
import { normalizeVoteType } from '../../reactions/moveVote'

/** The reactions that have a face, in the order of the faces. */
export function shownVotes(votes: readonly Vote[] = []): { id: number; count: number }[] {
  return votes
    .map(({ vote_type = '', count = 0 }) => ({ type: normalizeVoteType(vote_type), count }))
    .filter(({ type }) => /^\d+$/.test(type))
    .map(({ type, count }) => ({ id: Number(type), count }))
    .sort((one, other) => one.id - other.id)
}
