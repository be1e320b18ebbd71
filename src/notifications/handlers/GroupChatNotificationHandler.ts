import { when } from 'mobx'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { ImGroupId } from '../../model/group/ids'
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { JumpUtils } from '../../routes/JumpUtils'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { BaseNotificationHandler, parsePushData } from './BaseNotificationHandler'
import { retryTapWhenConnected } from './retryTapWhenConnected'

/** How long to wait for the messaging service at startup, in ms. */
const loginTimeout = 3000

/** A new message in a group. */
export class GroupChatNotificationHandler extends BaseNotificationHandler {
  override handleNotificationReceived(message: PushMessage): boolean {
    const group = locator.maybeFind(AgoraLogic)?.getGroup(groupIdFrom(message))
    if (!group?.imGroupId) return false
    return !group.isMuted && !group.isVisible
  }

  override handleNotificationClick(message: PushMessage): Promise<void> {
    return this.openGroup(groupIdFrom(message))
  }

  /** Opens the group above the first page, unless the user is already there. */
  async openGroup(imGroupId: ImGroupId): Promise<void> {
    if (!imGroupId) return
    const agora = locator.maybeFind(AgoraLogic)
    if (!agora) return retryTapWhenConnected(() => this.openGroup(imGroupId))
    const group = agora.getGroup(imGroupId)
    const isStillHere = navigator.createStillHereCheck()
    const isGroupLoaded = () => Boolean(agora.appKey && group?.name)
    // At startup, the stored groups are still loading.
    await when(() => agora.isLoggedIn || isGroupLoaded(), { timeout: loginTimeout }).catch(() => {})
    if (!isStillHere()) return
    // Stored groups can be opened offline, unless the user has left the group.
    if (group && isGroupLoaded() && (await agora.client.group(imGroupId))) {
      if (group.openPages.has(navigator.page)) return
      navigator.popToFirst()
      void JumpUtils.jumpToGroupChat(group)
    } else if (agora.isLoggedIn) await openJoinedGroup({ third_chat_group_id: imGroupId })
    else retryTapWhenConnected(() => this.openGroup(imGroupId))
  }
}

const groupIdFrom = (message: PushMessage): ImGroupId => String(parsePushData(message)?.groupId ?? '')
