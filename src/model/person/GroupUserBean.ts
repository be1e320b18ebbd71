import { type Decoded, flag, integer, listOf, recordOf, text } from '../../core/json/Codec'

/** A group member. The assistant's id is "0". */
export const GroupUserBean = recordOf({
  id: text,
  user_phone: text,
  email: text,
  avatar_url: text,
  username: text,
  /** Id of a `RoleInfoBean`. */
  role_id: text,
  authentication: flag,
  /** The signed-in user's private name for this member. */
  remark_name: text,
  /** The member's name in this group. */
  usernick: text,
  /** The type of `registration_credential`: "phone" or "email". */
  auth_type: text,
  registration_credential: text,
  /** The member's accounts on other platforms. */
  user_identities: listOf(recordOf({ third_platform_type: integer, third_user_id: text })),
})
export type GroupUserBean = Decoded<typeof GroupUserBean>
