import { endpoint, Outcome, optional, successRange } from '../../core/api/endpoint'
import { coercedText, integer, listOf, recordOf, text, withDefault } from '../../core/json/Codec'
import { imGroupId } from '../group/ids'
import { MessageVoteModel } from './MessageVoteModel'

/** `message_ids` are ids of the messaging service. `user_input` is posted after the forwarded messages. */
export const forwardMessages = endpoint(
  'POST',
  '/api/group_chat/forward_message',
  {
    group_ids: listOf(imGroupId),
    forward_type: optional(integer),
    message_ids: listOf(text),
    user_input: optional(text),
  },
  withDefault({}, Outcome),
  { statusRange: successRange },
)

/** `message_id` is the back end's id of the message. */
export const recallMessage = endpoint(
  'POST',
  '/api/group_chat/message_withdraw',
  { message_id: text },
  Outcome,
)

const messageParams = { user_id: optional(text), third_message_id: text, third_group_id: optional(imGroupId) }

/** `vote_type` is the number of the emoji. Sending the same emoji again removes the reaction. */
export const toggleReaction = endpoint(
  'POST',
  '/api/group_chat/message_vote',
  { ...messageParams, vote_type: text },
  Outcome,
)

/** All users' reactions to a message. */
export const getReactions = endpoint(
  'POST',
  '/api/group_chat/get_user_vote',
  messageParams,
  recordOf({ data: recordOf({ message_votes: listOf(MessageVoteModel) }) }),
)

/** The signed-in user's own reactions in a group. */
export const getOwnReactionsInGroup = endpoint(
  'POST',
  '/api/group_chat/get_user_vote_in_group',
  { third_group_id: imGroupId },
  recordOf({ data: listOf(recordOf({ message_id: text, vote_type: coercedText })) }),
)
