import { endpoint, Outcome } from '../../core/api/endpoint'
import { text } from '../../core/json/Codec'

/** `feedback_type` is "dislike". */
export const sendAnswerFeedback = endpoint(
  'POST',
  '/api/feedback/',
  { conversation_id: text, feedback_type: text },
  Outcome,
)
