import { openGroupChatMessagePage } from './openGroupChatMessagePage'

export const JumpUtils = {
  /** Opens a group's conversation; resolves when it is closed. Nothing happens without an id. */
  async jumpToGroupChat(imGroupId: string | undefined, title: string, isZorvi = false): Promise<void> {
    if (imGroupId) await openGroupChatMessagePage(imGroupId, title, isZorvi)
  },
}
