import { type Decoded, flag, integer, listOf, recordOf, text } from '../../core/json/Codec'

/** A member of a group as the back end lists them. The assistant is the one with the id "0". */
export const GroupUserBean = recordOf({
  id: text,
  user_phone: text,
  email: text,
  avatar_url: text,
  username: text,
  /** One of `RoleInfoBean`. */
  role_id: text,
  authentication: flag,
  /** What the signed-in user calls them. */
  remark_name: text,
  /** The name in this group. */
  usernick: text,
  /** "phone" or "email": what `registration_credential` is. */
  auth_type: text,
  registration_credential: text,
  /** Who they are on other platforms. */
  user_identities: listOf(recordOf({ third_platform_type: integer, third_user_id: text })),
})
export type GroupUserBean = Decoded<typeof GroupUserBean>
