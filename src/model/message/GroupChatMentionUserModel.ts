import { type Decoded, flag, recordOf, text } from '../../core/json/Codec'

/** The assistant's member id in all groups. */
export const assistantId = '0'

/** A user as described in messages, as the sender or in a mention. */
export const GroupChatMentionUserModel = recordOf({
  id: text,
  username: text,
  /** The user's name in this group. */
  usernick: text,
  zorvi_img: text,
  zorvi_name: text,
  avatar_url: text,
  role_code: text,
  authentication: flag,
  auth_code: text,
  phone: text,
  email: text,
  /** The signed-in user's private name for this user. */
  user_remark: text,
})
export type GroupChatMentionUserModel = Decoded<typeof GroupChatMentionUserModel>
