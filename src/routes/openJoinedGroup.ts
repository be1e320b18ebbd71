import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchJoinedGroup } from '../im/fetchJoinedGroup'
import { S } from '../l10n/S'
import { GroupType } from '../model/group/GroupExtension'
import type { GroupInfoModel } from '../model/group/memberEndpoints'
import { JumpUtils } from './JumpUtils'

/**
 * Opens a group on top of the first page, or a game on top of the conversation from which it was started. Shows an
 * error if the user isn't a member, e.g. after following a link. Does nothing if `isStillHere` says that the user has
 * moved on.
 */
export async function openJoinedGroup(
  joined: GroupInfoModel,
  isStillHere = navigator.createStillHereCheck(),
): Promise<void> {
  const { third_chat_group_id: imGroupId, parent_third_chat_group_id: parentId } = joined
  if (!imGroupId || !isStillHere()) return
  const gameParentId = joined.group_type === GroupType.game ? parentId : undefined
  const groupsLoading = Promise.all([
    fetchJoinedGroup(imGroupId),
    gameParentId && fetchJoinedGroup(gameParentId),
  ])
  const [group, parent] = await LoadingUtil.showWhile(groupsLoading)
  if (!isStillHere()) return
  if (!group) {
    const { removalReason } = locator.find(AgoraLogic).getGroup(imGroupId)
    if (removalReason) showInfoToast(removalReason)
    else showFailToast(S.current.thisGroupChatIsNoLongerAvailableAndCantBeJoined)
    return
  }
  navigator.popToFirst()
  if (parent) void JumpUtils.jumpToGroupChat(parent)
  void JumpUtils.jumpToGroupChat(group)
}
