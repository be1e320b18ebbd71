import { navigator } from '../core/navigator/Navigator'
import type { GroupChat } from '../model/group/GroupChat'
import { pushService } from '../platform/notifications/pushService'
import { GameLauncher } from './GameLauncher'
import { openConversations } from './openConversations'
import { groupChatMessagePage } from './pages'

export const JumpUtils = {
  /**
   * Opens a group's conversation, or the room of its game; resolves when it is closed. Nothing happens for a group
   * without an id, nor for a conversation that the user is in.
   */
  async jumpToGroupChat(group: GroupChat): Promise<void> {
    const { imGroupId } = group
    if (!imGroupId) return
    void pushService.clearNotification(imGroupId)
    if (group.isGame) return GameLauncher.open(GameLauncher.getRoomProps(group))
    if (navigator.page?.name === groupChatMessagePage.name && openConversations.isTopmost(imGroupId)) return
    const closed = openConversations.add({ imGroupId, isGame: false })
    await groupChatMessagePage.open({ group })
    closed()
  },
}
