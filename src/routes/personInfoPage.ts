import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupChatMentionUserModel } from '../model/message/GroupChatMentionUserModel'

/** The card of a member of a group. */
export const personInfoPage = page<{ person: GroupChatMentionUserModel; group: GroupChat }>(
  '/PersonInfoPage',
  async () => (await import('../groups/profile/PersonInfoPage')).PersonInfoPage,
  { kind: 'sheet' },
)
