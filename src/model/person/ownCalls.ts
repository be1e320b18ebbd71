import { endpoint, idempotentEndpoint, Outcome, optional, success } from '../../core/api/endpoint'
import { flag, listOf, real, recordOf, text } from '../../core/json/Codec'
import { UserInfoModel } from '../../core/records/UserInfoModel'

// What concerns the signed-in user.

export const getMe = endpoint('GET', '/api/auth/me', {}, UserInfoModel)

export const deleteMe = endpoint('DELETE', '/api/auth/me', {}, Outcome)

export const updateUserName = idempotentEndpoint(
  'POST',
  '/api/auth/update_user_name',
  { new_name: text },
  Outcome,
)

export const updateUserInfo = idempotentEndpoint(
  'POST',
  '/api/auth/update_user_info',
  { user_id: optional(text), birth_date: optional(text), gender: optional(text) },
  Outcome,
)

/** Has the user's figure for games made, unless there is one. */
export const initializeUserGameProfile = endpoint('POST', '/api/group_chat/initialize_user_game_profile', {})

/** What the account may use. */
export const getFeatureAccess = endpoint(
  'GET',
  '/api/feature/access',
  {},
  recordOf({ features: listOf(recordOf({ feature_code: text })) }),
)

/** The settings of the outside services, enciphered with the key that is sent along. */
export const getEncryptedSettings = endpoint(
  'POST',
  '/api/security/parameter',
  { public_key: text },
  recordOf({ encrypted_data: text }),
  { statusRange: success },
)

export const setTimezone = idempotentEndpoint('POST', '/api/set_timezone', { timezone: text })

export const setUserLocation = idempotentEndpoint(
  'POST',
  '/api/auth/set_user_location_nearby',
  { latitude: real, longitude: real, stealth: flag },
  Outcome,
)

/** Lets the user into the messaging service. */
export const getImToken = endpoint(
  'POST',
  '/api/agora/generate_user_token',
  {},
  recordOf({ agora_user_id: text, token: text }),
)
