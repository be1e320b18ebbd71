import { navigator } from '../core/navigator/Navigator'
import type { GroupChat } from '../model/group/GroupChat'
import { pushService } from '../platform/notifications/pushService'
import { GameLauncher } from './GameLauncher'
import { openConversations } from './openConversations'
import { chatPage } from './pages'

export const JumpUtils = {
  /**
   * Opens a group's conversation or game room. Resolves when it is closed. Does nothing for a group without an id, or
   * if the user is already in that conversation.
   */
  async jumpToGroupChat(group: GroupChat): Promise<void> {
    const { imGroupId } = group
    if (!imGroupId) return
    void pushService.clearNotification(imGroupId)
    if (group.isGame) return GameLauncher.open(GameLauncher.getRoomProps(group))
    if (navigator.page?.name === chatPage.name && openConversations.isTopmost(imGroupId)) return
    const markClosed = openConversations.add({ imGroupId, isGame: false })
    await chatPage.open({ group })
    markClosed()
  },
}
