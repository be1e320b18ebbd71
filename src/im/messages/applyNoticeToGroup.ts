import { runInAction } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { SyncedGroupStore } from '../store/SyncedGroupStore'

/** Updates the group if the message is a notice from the back end about a change. */
export function applyNoticeToGroup(
  { notification_type, translation, sender_user }: GroupChatMessageModel,
  group: GroupChat,
  groups: SyncedGroupStore,
): void {
  if (translation?.key === 'group_renamed') rename(group, String(translation.variables?.new_name ?? ''))
  const conversationId = group.imGroupId
  if (notification_type === 'add_members_self')
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId }))
  if (notification_type !== 'zorvi_updated') return

  // Missing fields haven't changed.
  const nickname = sender_user?.usernick || sender_user?.username || group.assistantName
  const avatarUrl = sender_user?.avatar_url
  runInAction(() => group.setAssistantProfile(nickname, avatarUrl ?? group.assistantAvatar))
  eventBus.fire(new ZorviInfoEvent({ conversationId, isNicknameChanged: true, nickname, avatarUrl }))
  if (!group.isZorviGroup) return
  // The user's own group with the assistant has the assistant's name and avatar.
  if (nickname) rename(group, nickname)
  void groups.refreshTargetAvatar(conversationId).catch(() => {})
}

function rename(group: GroupChat, newName: string): void {
  runInAction(() => {
    group.name = newName
  })
  eventBus.fire(new GroupInfoEvent({ nameChanged: true, newName, conversationId: group.imGroupId }))
}
