import { JsonFields } from '../json/JsonFields'

/** The signed-in user as GET /api/auth/me returns it; every field is absent while nobody is signed in. */
export interface UserInfoModel {
  id?: string
  username?: string
  email?: string
  userPhone?: string
  avatarUrl?: string
  isActive?: boolean
  createdAt?: string
  authType?: string
  /** The account is verified. */
  authentication?: boolean
  registrationCredential?: string
  stealth?: boolean
  /** "yyyy-MM-dd" */
  birthDate?: string
  gender?: 'Male' | 'Female' | 'Non-binary' | (string & {})
}

export const UserInfoModel = {
  fromJson(json: unknown): UserInfoModel {
    const fields = new JsonFields(json)
    return {
      id: fields.anyAsText('id'),
      username: fields.anyAsText('username'),
      email: fields.anyAsText('email') ?? '',
      userPhone: fields.anyAsText('user_phone'),
      avatarUrl: fields.anyAsText('avatar_url'),
      isActive: fields.flag('is_active'),
      createdAt: fields.anyAsText('created_at'),
      authType: fields.anyAsText('auth_type'),
      authentication: fields.flag('authentication'),
      registrationCredential: fields.anyAsText('registration_credential'),
      stealth: fields.flag('stealth'),
      birthDate: fields.anyAsText('birth_date'),
      gender: fields.anyAsText('gender'),
    }
  },

  toJson(user: UserInfoModel): Record<string, string | boolean | null> {
    return {
      id: user.id ?? null,
      username: user.username ?? null,
      email: user.email ?? null,
      user_phone: user.userPhone ?? null,
      avatar_url: user.avatarUrl ?? null,
      is_active: user.isActive ?? null,
      created_at: user.createdAt ?? null,
      auth_type: user.authType ?? null,
      authentication: user.authentication ?? null,
      registration_credential: user.registrationCredential ?? null,
      stealth: user.stealth ?? null,
      birth_date: user.birthDate ?? null,
      gender: user.gender ?? null,
    }
  },
}
