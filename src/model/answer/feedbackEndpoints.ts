import { endpoint, Outcome } from '../../core/api/endpoint'
import { text } from '../../core/json/Codec'

/** `feedback_type` is "dislike". */
export const dislikeAnswer = endpoint(
  'POST',
  '/api/feedback/',
  { conversation_id: text, feedback_type: text },
  Outcome,
)
