import { ApiProvider } from '../../core/ApiProvider'
import { eventBus } from '../../core/EventBus'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { GroupType, readGroupExtension } from '../../model/group/GroupExtension'
import type { ImGroupId } from '../../model/group/ids'
import type { ImGroup, ImGroupEvents } from '../../platform/im/ImClient'
import type { ImGroupMessaging } from '../messages/ImGroupMessaging'
import type { GroupConversations } from '../store/GroupConversations'
import { storedGroups } from '../storedGroups'
import { endings } from './endings'

const quietTime = 500

/** What happens to the user's groups, as the list and the open pages have to know it. */
export class GroupEvents implements Partial<ImGroupEvents> {
  private readonly joins = new Map<ImGroupId, ReturnType<typeof setTimeout>>()

  constructor(
    private readonly groups: GroupConversations,
    private readonly messaging: ImGroupMessaging,
  ) {}

  /** The user has become a member. */
  invitationAutoAccepted(imGroupId: ImGroupId): void {
    storedGroups.removeDeleteConversationId(imGroupId)
    this.groups.groupOf(imGroupId).ending = ''
    endings.remove(imGroupId)
    this.run(async () => {
      await this.groups.refreshTargetAvatar(imGroupId)
      await this.messaging.syncMessages(imGroupId)
      await this.groups.getNewGroupInfo(imGroupId)
    })
  }

  /** People often come in numbers: the group is asked about once they are all there. */
  memberJoined(imGroupId: ImGroupId): void {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: imGroupId }))
    clearTimeout(this.joins.get(imGroupId))
    const refresh = () => {
      this.joins.delete(imGroupId)
      this.run(() => this.groups.refreshTargetAvatar(imGroupId))
    }
    this.joins.set(imGroupId, setTimeout(refresh, quietTime))
  }

  memberExited(conversationId: ImGroupId): void {
    eventBus.fire(new GroupInfoEvent({ memberLeft: true, conversationId }))
    this.run(() => this.groups.getNewGroupInfo(conversationId))
  }

  userRemoved(imGroupId: ImGroupId, name: string): void {
    this.run(() => this.leave(imGroupId, `${name}: ${S.current.youHaveBeenRemovedFromTheGroupChat}`))
  }

  destroyed(imGroupId: ImGroupId, name: string): void {
    this.run(() => this.leave(imGroupId, `${name}: ${S.current.thisGroupChatHasBeenDisbanded}`))
  }

  specificationUpdated(group: ImGroup): void {
    const { group_type, game_is_del } = readGroupExtension(group.extension)
    const isDeleted = group_type === GroupType.game && game_is_del === true
    const { isGame, isOnScreen, name, extensionText } = this.groups.groupOf(group.id)
    // What it doesn't say of itself has changed: the name of a member in it, or who the assistant is.
    const isWithin = name === group.name && extensionText === group.extension
    if (isWithin && isOnScreen && !isGame) {
      eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.id }))
      void this.groups.getZorviGroupPersona(group.id)
    }
    this.run(async () => {
      if (isDeleted) await this.groups.deleteConversation(group.id, { deleteMessages: false })
      else await this.groups.getNewGroupInfo(group.id)
    })
  }

  stop(): void {
    for (const timer of this.joins.values()) clearTimeout(timer)
    this.joins.clear()
  }

  private async leave(imGroupId: ImGroupId, reason: string): Promise<void> {
    // With an account end its groups, and whoever has it deleted need not hear of each.
    if (locator.find(ApiProvider).isLoggingOut) return
    const group = this.groups.groupOf(imGroupId)
    const { isBeingLeft } = group
    group.isBeingLeft = false
    // Who comes back after a while hears of everything at once, and may have been added again long ago.
    if (await this.groups.client.group(imGroupId)) return
    group.ending = isBeingLeft ? '' : reason
    // A game room tells its players itself that the game is over.
    if (!group.isGame) {
      group.closePages()
      if (!isBeingLeft) endings.add(imGroupId, reason)
    }
    this.groups.forget(imGroupId)
  }

  private run(work: () => Promise<unknown>): void {
    work().catch((error) => inAppLogUtil.logError(`agora: ${error}`))
  }
}
