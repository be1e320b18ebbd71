import { eventBus } from '../../core/EventBus'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroup, ImGroupEvents } from '../../platform/im/ImClient'
import type { ImGroupMessaging } from '../messages/ImGroupMessaging'
import { GroupType } from '../readGroupExtension'
import type { GroupConversations } from '../store/GroupConversations'

const quietTime = 500

/** What happens to the user's groups, as the list and the open pages have to know it. */
export class GroupEvents implements Partial<ImGroupEvents> {
  private readonly joins = new Map<string, ReturnType<typeof setTimeout>>()

  constructor(
    private readonly groups: GroupConversations,
    private readonly messaging: ImGroupMessaging,
  ) {}

  /** The user has become a member. */
  invitationAutoAccepted(groupId: string): void {
    locator.find(StorageService).removeDeleteConversationId(groupId)
    this.run(async () => {
      await this.groups.refreshTargetAvatar(groupId)
      await this.messaging.syncMessages(groupId)
      await this.groups.getNewGroupInfo(groupId)
    })
  }

  /** People often come in numbers: the group is asked about once they are all there. */
  memberJoined(groupId: string): void {
    clearTimeout(this.joins.get(groupId))
    const refresh = () => {
      this.joins.delete(groupId)
      this.run(() => this.groups.refreshTargetAvatar(groupId))
    }
    this.joins.set(groupId, setTimeout(refresh, quietTime))
  }

  memberExited(): void {
    eventBus.fire(new GroupInfoEvent({ memberLeft: true }))
  }

  userRemoved(groupId: string): void {
    this.leave(groupId)
  }

  destroyed(groupId: string): void {
    this.leave(groupId)
  }

  specificationUpdated(group: ImGroup): void {
    const { group_type, game_is_del } = this.groups.getGroupExtension(group)
    const isDeleted = group_type === GroupType.game && game_is_del === true
    this.run(async () => {
      if (isDeleted) await this.groups.deleteConversation(group.id, { deleteMessages: false })
      else await this.groups.getNewGroupInfo(group.id)
    })
  }

  stop(): void {
    for (const timer of this.joins.values()) clearTimeout(timer)
    this.joins.clear()
  }

  private leave(groupId: string): void {
    // A game room tells its players itself that the game is over.
    if (this.groups.groupTypeMap.get(groupId) !== GroupType.game) navigator.popToFirst()
    this.run(() => this.groups.removeTargetMessage(groupId))
  }

  private run(work: () => Promise<unknown>): void {
    work().catch((error) => inAppLogUtil.logError(`agora: ${error}`))
  }
}
