import { type Decoded, flag, recordOf, text } from '../../core/json/Codec'

/** A user who can be invited: a contact from the phone's address book, or a search result from the back end. */
export const SearchUserBean = recordOf({
  /** Missing or empty for contacts without an account. */
  user_id: text,
  user_name: text,
  /**
   * Identifies the account to the back end: the phone number or email address, depending on `auth_type`, or an opaque
   * token in place of it.
   */
  registration_credential: text,
  /** Masked version for display. */
  show_registration_credential: text,
  auth_type: text,
  last_login: text,
  avatar_url: text,
  user_phone: text,
  is_member: flag,
  is_friend: flag,
  /** The contact has no account yet. */
  un_create: flag,
  /** In the phone's address book. Defaults to true. */
  isLocal: flag,
  /** Name in the phone's address book. */
  appUserName: text,
})
export type SearchUserBean = Decoded<typeof SearchUserBean>
