import { type Decoded, flag, recordOf, text } from '../../core/json/Codec'

/** The assistant's id among the members of every group. */
export const assistantId = '0'

/** A person as messages name them. */
export const GroupChatMentionUserModel = recordOf({
  id: text,
  username: text,
  /** The name in this group. */
  usernick: text,
  zorvi_img: text,
  zorvi_name: text,
  avatar_url: text,
  role_code: text,
  authentication: flag,
  auth_code: text,
  phone: text,
  email: text,
  /** What the signed-in user calls them. */
  user_remark: text,
})
export type GroupChatMentionUserModel = Decoded<typeof GroupChatMentionUserModel>
