import { endpoint, Outcome, optional, repeatableEndpoint, successRange } from '../../core/api/endpoint'
import { flag, listOf, number, recordOf, text } from '../../core/json/Codec'
import { UserInfoModel } from '../../core/records/UserInfoModel'

// Endpoints for the signed-in user's own account.

export const getOwnProfile = endpoint('GET', '/api/auth/me', {}, UserInfoModel)

export const deleteOwnAccount = endpoint('DELETE', '/api/auth/me', {}, Outcome)

export const updateUserName = repeatableEndpoint(
  'POST',
  '/api/auth/update_user_name',
  { new_name: text },
  Outcome,
)

/** Sets an uploaded image as the user's avatar. */
export const setAvatarUrl = repeatableEndpoint('POST', '/api/file/process/avatar', {
  file_url: text,
  content_type: text,
  file_key: text,
})

export const updateUserInfo = repeatableEndpoint(
  'POST',
  '/api/auth/update_user_info',
  { user_id: optional(text), birth_date: optional(text), gender: optional(text) },
  Outcome,
)

export const createGameCharacterIfMissing = endpoint(
  'POST',
  '/api/group_chat/initialize_user_game_profile',
  {},
)

/** Lists the features that the account can use. */
export const getFeatureAccess = endpoint(
  'GET',
  '/api/feature/access',
  {},
  recordOf({ features: listOf(recordOf({ feature_code: text })) }),
)

/** Returns the settings for external services, encrypted with the AES key from the request. `public_key` is that key. */
export const getThirdPartySettings = endpoint(
  'POST',
  '/api/security/parameter',
  { public_key: text },
  recordOf({ encrypted_data: text }),
  { statusRange: successRange },
)

export const setTimezone = repeatableEndpoint('POST', '/api/set_timezone', { timezone: text })

export const setUserLocation = repeatableEndpoint(
  'POST',
  '/api/auth/set_user_location_nearby',
  { latitude: number, longitude: number, stealth: flag },
  Outcome,
)

/** Returns the token to log in to the messaging service. */
export const getImToken = endpoint(
  'POST',
  '/api/agora/generate_user_token',
  {},
  recordOf({ agora_user_id: text, token: text }),
)
