import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { S } from '../l10n/S'
import { GroupType } from '../model/group/GroupExtension'
import type { GroupInfoModel } from '../model/group/memberCalls'
import { JumpUtils } from './JumpUtils'

/**
 * Above the first page: a game above the conversation from which it was started. For a group that the user isn't in, as
 * a link may name one, it only says so. Nothing happens when the user has turned to something else since `isAwaited` was noted.
 */
export async function openJoinedGroup(
  joined: GroupInfoModel,
  isAwaited = navigator.createStillHereCheck(),
): Promise<void> {
  const { third_chat_group_id: imGroupId, parent_third_chat_group_id: parentId } = joined
  if (!imGroupId || !isAwaited()) return
  const parentOfGame = joined.group_type === GroupType.game ? parentId : undefined
  const fetching = Promise.all([fetchNewGroup(imGroupId), parentOfGame && fetchNewGroup(parentOfGame)])
  const [group, parent] = await LoadingUtil.showWhile(fetching)
  if (!isAwaited()) return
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
