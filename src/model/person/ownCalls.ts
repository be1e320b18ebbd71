import { call, Outcome, optional, repeatableCall, success } from '../../core/api/call'
import { flag, listOf, real, recordOf, text } from '../../core/json/Codec'
import { UserInfoModel } from '../../core/records/UserInfoModel'

// What concerns the signed-in user.

export const getMe = call('GET', '/api/auth/me', {}, UserInfoModel)

export const deleteMe = call('DELETE', '/api/auth/me', {}, Outcome)

export const updateUserName = repeatableCall(
  'POST',
  '/api/auth/update_user_name',
  { new_name: text },
  Outcome,
)

export const updateUserInfo = repeatableCall(
  'POST',
  '/api/auth/update_user_info',
  { user_id: optional(text), birth_date: optional(text), gender: optional(text) },
  Outcome,
)

/** Has the user's figure for games made, unless there is one. */
export const initializeUserGameProfile = call('POST', '/api/group_chat/initialize_user_game_profile', {})

/** What the account may use. */
export const getFeatureAccess = call(
  'GET',
  '/api/feature/access',
  {},
  recordOf({ features: listOf(recordOf({ feature_code: text })) }),
)

/** The settings of the outside services, enciphered with the key that is sent along. */
export const getSecurityParameter = call(
  'POST',
  '/api/security/parameter',
  { public_key: text },
  recordOf({ encrypted_data: text }),
  { statuses: success },
)

export const setTimezone = repeatableCall('POST', '/api/set_timezone', { timezone: text })

export const setUserLocation = repeatableCall(
  'POST',
  '/api/auth/set_user_location_nearby',
  { latitude: real, longitude: real, stealth: flag },
  Outcome,
)

/** Lets the user into the messaging service. */
export const getImToken = call(
  'POST',
  '/api/agora/generate_user_token',
  {},
  recordOf({ agora_user_id: text, token: text }),
)
