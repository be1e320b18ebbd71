import { type Decoded, flag, recordOf, text } from '../../core/json/Codec'

/** Somebody who can be invited: from the phone book, or found by the back end. */
export const SearchUserBean = recordOf({
  /** Missing or empty for somebody who is only in the phone book. */
  user_id: text,
  user_name: text,
  /**
   * How the back end finds the account: the phone number or e-mail address to sign in with, as `auth_type` says, or
   * something that stands for it.
   */
  registration_credential: text,
  /** The same as it may be shown. */
  show_registration_credential: text,
  auth_type: text,
  last_login: text,
  avatar_url: text,
  user_phone: text,
  is_member: flag,
  is_friend: flag,
  /** There is no account yet. */
  un_create: flag,
  /** From the phone book; so is whoever the back end doesn't say it of. */
  isLocal: flag,
  /** The name in the phone book. */
  appUserName: text,
})
export type SearchUserBean = Decoded<typeof SearchUserBean>
