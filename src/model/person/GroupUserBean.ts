import { JsonFields } from '../../core/json/JsonFields'

/** A member of a group as the back end lists them. The assistant is the one with the id "0". */
export interface GroupUserBean {
  id?: string
  user_phone?: string
  email?: string
  avatar_url?: string
  username?: string
  /** One of `RoleInfoBean`. */
  role_id?: string
  authentication?: boolean
  /** What the signed-in user calls them. */
  remark_name?: string
  /** The name in this group. */
  usernick?: string
  /** "phone" or "email": what `registration_credential` is. */
  auth_type?: string
  registration_credential?: string
  user_identities?: UserIdentity[]
}

/** Who somebody is on another platform. */
export interface UserIdentity {
  third_platform_type?: number
  third_user_id?: string
}

export const GroupUserBean = {
  fromJson(json: unknown): GroupUserBean {
    const fields = new JsonFields(json)
    return {
      id: fields.text('id'),
      user_phone: fields.text('user_phone'),
      email: fields.text('email'),
      avatar_url: fields.text('avatar_url'),
      username: fields.text('username'),
      role_id: fields.text('role_id'),
      authentication: fields.flag('authentication'),
      remark_name: fields.text('remark_name'),
      usernick: fields.text('usernick'),
      auth_type: fields.text('auth_type'),
      registration_credential: fields.text('registration_credential'),
      user_identities: fields.list('user_identities')?.map(UserIdentity.fromJson),
    }
  },
}

const UserIdentity = {
  fromJson(json: unknown): UserIdentity {
    const fields = new JsonFields(json)
    return {
      third_platform_type: fields.integer('third_platform_type'),
      third_user_id: fields.text('third_user_id'),
    }
  },
}
