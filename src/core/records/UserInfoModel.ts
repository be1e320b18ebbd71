import { type Codec, coercedText, type Decoded, flag, named, recordOf, strictly } from '../json/Codec'

/** Drops the time of day. */
const dateOnly: Codec<string> = {
  read: (value) => coercedText.read(value)?.replace(/^(\d{4}-\d\d-\d\d)[T ].*/, '$1'),
}

/** The signed-in user. All fields are missing while signed out. */
export const UserInfoModel = strictly(
  recordOf({
    id: coercedText,
    username: coercedText,
    email: coercedText,
    userPhone: named('user_phone', coercedText),
    avatarUrl: named('avatar_url', coercedText),
    isActive: named('is_active', flag),
    createdAt: named('created_at', coercedText),
    authType: named('auth_type', coercedText),
    /** The account is verified. */
    authentication: flag,
    registrationCredential: named('registration_credential', coercedText),
    stealth: flag,
    /** "yyyy-MM-dd" */
    birthDate: named('birth_date', dateOnly),
    gender: coercedText as Codec<'Male' | 'Female' | 'Non-binary' | (string & {})>,
  }),
)
export type UserInfoModel = Decoded<typeof UserInfoModel>
