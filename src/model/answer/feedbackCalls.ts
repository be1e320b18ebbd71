import { call, Outcome } from '../../core/api/call'
import { text } from '../../core/json/Codec'

/** `feedback_type` is "dislike". */
export const sendFeedback = call(
  'POST',
  '/api/feedback/',
  { conversation_id: text, feedback_type: text },
  Outcome,
)
