/*
 * Turns a parsed notice into events on the event bus, so that the app learns what changed in the
 * group. The rename and member checks are independent, so one message can trigger both, while
 * everything after the `zorvi_updated` check runs for that type only. In that case the stored
 * profile is set before the event is fired.
 */
import { eventBus } from '../../core/EventBus'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { GroupConversations } from '../store/GroupConversations'

/** Some messages of the back end tell that their group has changed. */
export function applyNotice(
  { notification_type, translation, sender_user }: GroupChatMessageModel,
  conversationId: string,
  groups: GroupConversations,
): void {
  if (translation?.key === 'group_renamed') {
    const newName = String(translation.variables?.new_name ?? '')
    eventBus.fire(new GroupInfoEvent({ nameChanged: true, newName, conversationId }))
  }
  if (notification_type === 'add_members_self') eventBus.fire(new GroupInfoEvent({ refreshMembers: true }))
  if (notification_type !== 'zorvi_updated') return

  const nickname = sender_user?.usernick ?? sender_user?.username ?? ''
  const avatarUrl = sender_user?.avatar_url
  locator.find(StorageService).setZorviInfo(conversationId, nickname, avatarUrl ?? '')
  eventBus.fire(new ZorviInfoEvent({ conversationId, isNicknameChanged: true, nickname, avatarUrl }))
  if (conversationId !== groups.zorviGroupId) return
  // The user's own group with the assistant goes by the assistant's name and picture.
  eventBus.fire(new GroupInfoEvent({ nameChanged: true, newName: nickname, conversationId }))
  // Not awaited, because this function is synchronous. The empty `catch` keeps a failed refresh
  // from becoming an unhandled rejection.
  void groups.refreshTargetAvatar(conversationId).catch(() => {})
}
