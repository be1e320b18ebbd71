import type { GroupChat } from '../model/group/GroupChat'
import { pushService } from '../platform/notifications/pushService'
import { openConversations } from './openConversations'
import { groupChatGamePage, groupChatMessagePage } from './pages'

export const JumpUtils = {
  /** Opens a group's conversation, or the room of its game; resolves when it is closed. Nothing happens for a group without an id. */
  async jumpToGroupChat(group: GroupChat): Promise<void> {
    const { imGroupId, name, extension } = group
    if (!imGroupId) return
    void pushService.clearNotification(imGroupId)
    if (!group.isGame) {
      const closed = openConversations.note(imGroupId)
      await groupChatMessagePage.open({ group })
      return closed()
    }
    await groupChatGamePage.open({
      title: name,
      groupId: imGroupId,
      parentGroupId: extension.parent_group_id ?? '',
      gameId: String(extension.game_info?.game_id ?? ''),
    })
  },
}
