import { endpoint, Outcome, optional } from '../../core/api/endpoint'
import { coercedText, flag, recordOf, text } from '../../core/json/Codec'
import { LoginModel } from '../../core/records/LoginModel'

export const signInByEmail = endpoint(
  'POST',
  '/api/auth/token_by_email',
  { email: text, password: text, group_share_code: optional(text) },
  LoginModel,
)

/** `token` is what Google has given for the chosen account. */
export const signInByGoogle = endpoint('POST', '/api/auth/google/login', { token: text }, LoginModel)

/** Has a code mailed that proves whose address it is: for a new account, or else for a new password. */
export const sendVerificationCode = endpoint(
  'POST',
  '/api/validation/code/send',
  { email: text, is_registry: flag, google_recaptcha_token: optional(text) },
  Outcome,
)

/** The new account is signed in at once. Its `id` is the user's. */
export const registerAccount = endpoint(
  'POST',
  '/api/auth/register',
  {
    username: optional(text),
    password: text,
    email: text,
    verification_code: text,
    group_share_code: optional(text),
  },
  recordOf({ id: coercedText, access_token: coercedText, default_page: coercedText }),
  { statusRange: [201, 201] },
)

export const updatePassword = endpoint('POST', '/api/auth/update_password', {
  new_password: text,
  email: text,
  verification_code: text,
})
