import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'

/** A group's conversation. */
export const groupChatMessagePage = page<{ group: GroupChat }>(
  '/GroupChatMessagePage',
  async () => (await import('../chat/GroupChatMessagePage')).GroupChatMessagePage,
)
