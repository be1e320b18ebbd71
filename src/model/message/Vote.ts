import {
  type Codec,
  coercedText,
  type Decoded,
  integer,
  isObject,
  listOf,
  recordOf,
} from '../../core/json/Codec'

/** How many people reacted to a message with one of the faces. */
export const Vote = recordOf({
  /** The face's number as text; older messages have its name. */
  vote_type: coercedText,
  count: integer,
})
export type Vote = Decoded<typeof Vote>

const voteList = listOf(Vote)

/** A list of votes, an object of votes, or a single one. */
export const Votes: Codec<Vote[]> = {
  ...voteList,
  read(value) {
    if (!isObject(value)) return voteList.read(value)
    const values = Object.values(value)
    return voteList.read(isObject(values[0]) ? values : [value])
  },
}
