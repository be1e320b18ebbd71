import { endpoint, repeatableEndpoint } from '../core/api/endpoint'
import { integer, recordOf, text } from '../core/json/Codec'
import { imGroupId } from './group/ids'

/** Registers this device for the signed-in user's push notifications. */
export const setPushToken = repeatableEndpoint('POST', '/api/auth/set_firebase_token', {
  firebase_token: text,
  language_code: text,
})

/** Also ends the user's session: this is the app's last request when signing out. */
export const clearPushToken = endpoint('GET', '/api/auth/clear_firebase_token', {})

/** Makes the assistant post the message that a push notification announced, and returns the group it posts to. */
export const requestAssistantMessage = endpoint(
  'POST',
  '/api/group_chat_web/send_message',
  { temp_id: text, user_id: text, message_type: integer },
  recordOf({ group_id: imGroupId }),
)
