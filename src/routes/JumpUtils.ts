import type { GroupChat } from '../model/group/GroupChat'
import { pushService } from '../platform/notifications/pushService'
import { GameDoor } from './GameDoor'
import { openConversations } from './openConversations'
import { groupChatMessagePage } from './pages'

export const JumpUtils = {
  /** Opens a group's conversation, or the room of its game; resolves when it is closed. Nothing happens for a group without an id. */
  async jumpToGroupChat(group: GroupChat): Promise<void> {
    const { imGroupId, name, gameInfo, extension } = group
    if (!imGroupId) return
    void pushService.clearNotification(imGroupId)
    if (!group.isGame) {
      const closed = openConversations.note(imGroupId)
      await groupChatMessagePage.open({ group })
      return closed()
    }
    await GameDoor.open({
      groupId: imGroupId,
      parentGroupId: extension.parent_group_id,
      game: { gameName: name, ...gameInfo },
    })
  },
}
