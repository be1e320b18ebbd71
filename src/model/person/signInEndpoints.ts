import { endpoint, Outcome, optional, repeatableEndpoint } from '../../core/api/endpoint'
import { coercedText, flag, recordOf, text } from '../../core/json/Codec'
import { LoginModel } from '../../core/records/LoginModel'

/** Repeatable, because an earlier response may contain a session that has ended since. */
export const signInByEmail = repeatableEndpoint(
  'POST',
  '/api/auth/token_by_email',
  { email: text, password: text, group_share_code: optional(text) },
  LoginModel,
)

/** `token` comes from Google's sign-in. */
export const signInByGoogle = endpoint('POST', '/api/auth/google/login', { token: text }, LoginModel)

/** Emails a verification code, to create an account (`is_registry`) or to reset the password. */
export const sendVerificationCode = endpoint(
  'POST',
  '/api/validation/code/send',
  { email: text, is_registry: flag, google_recaptcha_token: optional(text) },
  Outcome,
)

/** Creates an account and signs it in. `id` is the user's id. */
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
