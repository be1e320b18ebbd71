import { when } from 'mobx'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { ImGroupId } from '../../model/group/ids'
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { JumpUtils } from '../../routes/JumpUtils'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { BaseNotificationHandler, bundleOf } from './BaseNotificationHandler'
import { holdTap } from './heldTap'

/** In milliseconds. */
const patience = 3000

/** Somebody has written in a group. */
export class GroupChatNotificationHandler extends BaseNotificationHandler {
  override handleNotificationReceived(message: PushMessage): boolean {
    const group = locator.maybeFind(AgoraLogic)?.groupOf(groupIn(message))
    if (!group?.imGroupId) return false
    return !group.isMuted && !group.isInSight
  }

  override handleNotificationClick(message: PushMessage): Promise<void> {
    return this.open(groupIn(message))
  }

  /** Above the first page, unless the user is there already. */
  async open(imGroupId: ImGroupId): Promise<void> {
    if (!imGroupId) return
    const agora = locator.maybeFind(AgoraLogic)
    const group = agora?.groupOf(imGroupId)
    const isAwaited = navigator.awaitHere()
    const isHere = () => Boolean(agora?.appKey && group?.name)
    // At a start the phone's groups are still being read.
    if (agora) await when(() => agora.isLoggedIn || isHere(), { timeout: patience }).catch(() => {})
    if (!isAwaited()) return
    // What is on the phone can be read without a connection. A group that the user has left isn't.
    if (agora && group && isHere() && (await agora.client.group(imGroupId))) {
      if (group.pages.has(navigator.page)) return
      navigator.popToFirst()
      void JumpUtils.jumpToGroupChat(group)
    } else if (agora?.isLoggedIn) await openJoinedGroup({ third_chat_group_id: imGroupId })
    else holdTap(() => this.open(imGroupId))
  }
}

const groupIn = (message: PushMessage): ImGroupId => String(bundleOf(message)?.groupId ?? '')
