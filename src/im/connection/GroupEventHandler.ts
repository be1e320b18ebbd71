import { ApiProvider } from '../../core/ApiProvider'
import { eventBus } from '../../core/EventBus'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { GroupType, parseGroupExtension } from '../../model/group/GroupExtension'
import type { ImGroupId } from '../../model/group/ids'
import type { ImGroup, ImGroupEvents } from '../../platform/im/ImClient'
import type { ImGroupMessaging } from '../messages/ImGroupMessaging'
import type { SyncedGroupStore } from '../store/SyncedGroupStore'
import { storedChatListState } from '../storedChatListState'
import { groupRemovalNotices } from './groupRemovalNotices'

const joinDebounceMs = 500

/** Applies events of the user's groups to the list of chats and to open pages. */
export class GroupEventHandler implements Partial<ImGroupEvents> {
  private readonly joinTimers = new Map<ImGroupId, ReturnType<typeof setTimeout>>()

  constructor(
    private readonly groups: SyncedGroupStore,
    private readonly messaging: ImGroupMessaging,
  ) {}

  /** The user was added to the group. */
  invitationAutoAccepted(imGroupId: ImGroupId): void {
    storedChatListState.removeDeleteConversationId(imGroupId)
    this.groups.getGroup(imGroupId).removalReason = ''
    groupRemovalNotices.remove(imGroupId)
    this.runAndLogErrors(async () => {
      await this.groups.refreshTargetAvatar(imGroupId)
      await this.messaging.syncMessages(imGroupId)
      await this.groups.getNewGroupInfo(imGroupId)
    })
  }

  /** Updates the group. Debounces the request, because several members often join at once. */
  memberJoined(imGroupId: ImGroupId): void {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: imGroupId }))
    clearTimeout(this.joinTimers.get(imGroupId))
    const refresh = () => {
      this.joinTimers.delete(imGroupId)
      this.runAndLogErrors(() => this.groups.refreshTargetAvatar(imGroupId))
    }
    this.joinTimers.set(imGroupId, setTimeout(refresh, joinDebounceMs))
  }

  memberExited(conversationId: ImGroupId): void {
    eventBus.fire(new GroupInfoEvent({ memberLeft: true, conversationId }))
    this.runAndLogErrors(() => this.groups.getNewGroupInfo(conversationId))
  }

  userRemoved(imGroupId: ImGroupId, name: string): void {
    this.runAndLogErrors(() =>
      this.handleGroupLost(imGroupId, `${name}: ${S.current.youHaveBeenRemovedFromTheGroupChat}`),
    )
  }

  destroyed(imGroupId: ImGroupId, name: string): void {
    this.runAndLogErrors(() =>
      this.handleGroupLost(imGroupId, `${name}: ${S.current.thisGroupChatHasBeenDisbanded}`, {
        isDisbanded: true,
      }),
    )
  }

  specificationUpdated(group: ImGroup): void {
    const { group_type, game_is_del } = parseGroupExtension(group.extension)
    const isDeletedGame = group_type === GroupType.game && game_is_del === true
    const { isGame, isOpen, name, extensionJson } = this.groups.getGroup(group.id)
    // If neither the name nor the extension has changed, the event is about a member's name or the assistant's persona.
    const isAboutMembers = name === group.name && extensionJson === group.extension
    if (isAboutMembers && isOpen && !isGame) {
      eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.id }))
      void this.groups.getZorviGroupPersona(group.id)
    }
    this.runAndLogErrors(async () => {
      if (isDeletedGame) await this.groups.deleteConversation(group.id, { deleteMessages: false })
      else await this.groups.getNewGroupInfo(group.id)
    })
  }

  stop(): void {
    for (const timer of this.joinTimers.values()) clearTimeout(timer)
    this.joinTimers.clear()
  }

  private async handleGroupLost(
    imGroupId: ImGroupId,
    reason: string,
    { isDisbanded = false } = {},
  ): Promise<void> {
    // Deleting an account signs the user out and disbands their groups. Don't show a notice for each.
    if (locator.find(ApiProvider).isLoggingOut) return
    const group = this.groups.getGroup(imGroupId)
    const { isLeaving } = group
    group.isLeaving = false
    // Events may arrive late after some time offline, when the user has already been added again.
    if (await this.groups.client.group(imGroupId)) return
    group.removalReason = isLeaving ? '' : reason
    // The game room itself tells its players that the game is over.
    if (!group.isGame || !isDisbanded) group.closePages()
    // Users who are removed from a game already see the notice about the group in which it was started.
    if (!group.isGame && !isLeaving) groupRemovalNotices.add(imGroupId, reason)
    this.groups.removeFromListAndCache(imGroupId)
  }

  private runAndLogErrors(action: () => Promise<unknown>): void {
    action().catch((error) => inAppLogUtil.logError(`agora: ${error}`))
  }
}
