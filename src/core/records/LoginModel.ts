import { coercedText, type Decoded, flag, recordOf, strictly } from '../json/Codec'

/** What the back end answers to a sign-in. Signed in means that `access_token` is there and not empty. */
export const LoginModel = strictly(
  recordOf({
    access_token: coercedText,
    token_type: coercedText,
    /** This sign-in created the account. */
    new_account: flag,
    sign_type: coercedText,
    /** The landing tab that the back end proposes: "fun_filter_new", "chat" or "work". */
    default_page: coercedText,
    user_id: coercedText,
    /** What a registration has in place of `user_id`. */
    id: coercedText,
  }),
)
export type LoginModel = Decoded<typeof LoginModel>
