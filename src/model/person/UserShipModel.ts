import { coercedText, type Decoded, flag, named, recordOf } from '../../core/json/Codec'

/** How the signed-in user stands to another one. */
export const UserShipModel = recordOf({
  isFriend: named('is_friend', flag),
  targetUserAuthType: named('target_user_auth_type', coercedText),
  /** False when the other account is gone. */
  targetUserIsExist: named('target_user_is_exist', flag),
  targetUserRegistrationCredential: named('target_user_registration_credential', coercedText),
})
export type UserShipModel = Decoded<typeof UserShipModel>
