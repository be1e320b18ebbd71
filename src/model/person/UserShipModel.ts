import { coercedText, type Decoded, flag, named, recordOf } from '../../core/json/Codec'

/** The signed-in user's relationship to another user. */
export const UserShipModel = recordOf({
  isFriend: named('is_friend', flag),
  targetUserAuthType: named('target_user_auth_type', coercedText),
  /** False if the other account was deleted. */
  targetUserIsExist: named('target_user_is_exist', flag),
  targetUserRegistrationCredential: named('target_user_registration_credential', coercedText),
})
export type UserShipModel = Decoded<typeof UserShipModel>
