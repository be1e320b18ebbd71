import { anyAsText, type Decoded, flag, recordOf, strictly } from '../json/Codec'

/** What the back end answers to a sign-in. Signed in means that `access_token` is there and not empty. */
export const LoginModel = strictly(
  recordOf({
    access_token: anyAsText,
    token_type: anyAsText,
    /** This sign-in created the account. */
    new_account: flag,
    sign_type: anyAsText,
    /** The landing tab that the back end proposes: "fun_filter_new", "chat" or "work". */
    default_page: anyAsText,
    user_id: anyAsText,
    /** What a registration has in place of `user_id`. */
    id: anyAsText,
  }),
)
export type LoginModel = Decoded<typeof LoginModel>
