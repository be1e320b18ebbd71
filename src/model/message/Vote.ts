import {
  type Codec,
  coercedText,
  type Decoded,
  integer,
  isObject,
  listOf,
  recordOf,
} from '../../core/json/Codec'

/** An emoji reaction to a message, and how many users chose it. */
export const Vote = recordOf({
  /** The emoji's number as a string. Older messages contain its name. */
  vote_type: coercedText,
  count: integer,
})
export type Vote = Decoded<typeof Vote>

const voteList = listOf(Vote)

/** The emoji reactions to a message. They arrive as a list, an object with them as values, or a single one. */
export const Votes: Codec<Vote[]> = {
  ...voteList,
  read(value) {
    if (!isObject(value)) return voteList.read(value)
    const values = Object.values(value)
    return voteList.read(isObject(values[0]) ? values : [value])
  },
}
