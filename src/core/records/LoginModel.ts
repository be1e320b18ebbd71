import { coercedText, type Decoded, flag, recordOf, strictly } from '../json/Codec'

/** The back end's response to a sign-in. The user is signed in if `access_token` is set and not empty. */
export const LoginModel = strictly(
  recordOf({
    access_token: coercedText,
    token_type: coercedText,
    /** This sign-in created the account. */
    new_account: flag,
    sign_type: coercedText,
    /** The landing tab that the back end suggests: "fun_filter_new", "chat" or "work". */
    default_page: coercedText,
    user_id: coercedText,
    /** Registrations return this instead of `user_id`. */
    id: coercedText,
  }),
)
export type LoginModel = Decoded<typeof LoginModel>
