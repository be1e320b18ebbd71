import { type Decoded, integer, recordOf, text } from '../../core/json/Codec'

/** A user's reaction to a message. */
export const MessageVoteModel = recordOf({
  user_id: text,
  username: text,
  avatar_url: text,
  vote_type: integer,
})
export type MessageVoteModel = Decoded<typeof MessageVoteModel>
