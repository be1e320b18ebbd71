import { endpoint, idempotentEndpoint } from '../core/api/endpoint'
import { integer, recordOf, text } from '../core/json/Codec'
import { imGroupId } from './group/ids'

/** Has messages for the signed-in user pushed to this phone. */
export const setPushToken = idempotentEndpoint('POST', '/api/auth/set_firebase_token', {
  firebase_token: text,
  language_code: text,
})

/** No more of them. */
export const clearPushToken = endpoint('GET', '/api/auth/clear_firebase_token', {})

/** Has the assistant write what a notice has announced; answered with the group in which it does. */
export const postAssistantMessage = endpoint(
  'POST',
  '/api/group_chat_web/send_message',
  { temp_id: text, user_id: text, message_type: integer },
  recordOf({ group_id: imGroupId }),
)
