import { anyAsText, type Codec, type Decoded, flag, named, recordOf, strictly } from '../json/Codec'

/** Without the time of day that may follow. */
const day: Codec<string> = {
  read: (value) => anyAsText.read(value)?.replace(/^(\d{4}-\d\d-\d\d)[T ].*/, '$1'),
}

/** The signed-in user; every field is absent while nobody is signed in. */
export const UserInfoModel = strictly(
  recordOf({
    id: anyAsText,
    username: anyAsText,
    email: anyAsText,
    userPhone: named('user_phone', anyAsText),
    avatarUrl: named('avatar_url', anyAsText),
    isActive: named('is_active', flag),
    createdAt: named('created_at', anyAsText),
    authType: named('auth_type', anyAsText),
    /** The account is verified. */
    authentication: flag,
    registrationCredential: named('registration_credential', anyAsText),
    stealth: flag,
    /** "yyyy-MM-dd" */
    birthDate: named('birth_date', day),
    gender: anyAsText as Codec<'Male' | 'Female' | 'Non-binary' | (string & {})>,
  }),
)
export type UserInfoModel = Decoded<typeof UserInfoModel>
