import { when } from 'mobx'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { ImGroupId } from '../../model/group/ids'
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { JumpUtils } from '../../routes/JumpUtils'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { BaseNotificationHandler, readBundle } from './BaseNotificationHandler'
import { retryWhenConnected } from './retryWhenConnected'

/** In milliseconds. */
const loginTimeout = 3000

/** Somebody has written in a group. */
export class GroupChatNotificationHandler extends BaseNotificationHandler {
  override handleNotificationReceived(message: PushMessage): boolean {
    const group = locator.maybeFind(AgoraLogic)?.getGroup(groupIdFrom(message))
    if (!group?.imGroupId) return false
    return !group.isMuted && !group.isVisible
  }

  override handleNotificationClick(message: PushMessage): Promise<void> {
    return this.openGroup(groupIdFrom(message))
  }

  /** Above the first page, unless the user is there already. */
  async openGroup(imGroupId: ImGroupId): Promise<void> {
    if (!imGroupId) return
    const agora = locator.maybeFind(AgoraLogic)
    const group = agora?.getGroup(imGroupId)
    const isAwaited = navigator.createStillHereCheck()
    const isHere = () => Boolean(agora?.appKey && group?.name)
    // At a start the phone's groups are still being read.
    if (agora) await when(() => agora.isLoggedIn || isHere(), { timeout: loginTimeout }).catch(() => {})
    if (!isAwaited()) return
    // What is on the phone can be read without a connection. A group that the user has left isn't.
    if (agora && group && isHere() && (await agora.client.group(imGroupId))) {
      if (group.openPages.has(navigator.page)) return
      navigator.popToFirst()
      void JumpUtils.jumpToGroupChat(group)
    } else if (agora?.isLoggedIn) await openJoinedGroup({ third_chat_group_id: imGroupId })
    else retryWhenConnected(() => this.openGroup(imGroupId))
  }
}

const groupIdFrom = (message: PushMessage): ImGroupId => String(readBundle(message)?.groupId ?? '')
