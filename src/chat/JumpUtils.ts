import type { GroupChat } from '../model/group/GroupChat'
import { groupChatMessagePage } from './groupChatMessagePage'

export const JumpUtils = {
  /** Opens a group's conversation; resolves when it is closed. Nothing happens for a group without an id. */
  async jumpToGroupChat(group: GroupChat): Promise<void> {
    if (group.imGroupId) await groupChatMessagePage.open({ group })
  },
}
