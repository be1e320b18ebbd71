import { JsonFields } from '../../core/json/JsonFields'

/** How the signed-in user stands to another one. */
export interface UserShipModel {
  /** False when the other account is gone. */
  targetUserIsExist?: boolean
  isFriend?: boolean
  targetUserAuthType?: string
  targetUserRegistrationCredential?: string
}

export const UserShipModel = {
  fromJson(json: unknown): UserShipModel {
    const fields = new JsonFields(json)
    return {
      targetUserIsExist: fields.flag('target_user_is_exist'),
      isFriend: fields.flag('is_friend'),
      targetUserAuthType: fields.anyAsText('target_user_auth_type'),
      targetUserRegistrationCredential: fields.anyAsText('target_user_registration_credential'),
    }
  },

  toJson(ship: UserShipModel): Record<string, string | boolean | null> {
    return {
      is_friend: ship.isFriend ?? null,
      target_user_auth_type: ship.targetUserAuthType ?? null,
      target_user_is_exist: ship.targetUserIsExist ?? null,
      target_user_registration_credential: ship.targetUserRegistrationCredential ?? null,
    }
  },
}
