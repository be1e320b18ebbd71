import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupConversations } from '../store/GroupConversations'
import { toIsarGroupChat, updateUserGroupIntoIsar } from './isarGroups'

/** About what the list shows before it is scrolled. */
const maxCachedGroups = 20

/** Writes down how the top of the list looks, for the next start; a while later, so that nobody waits for it. */
export class GroupCacheWriter {
  private readonly pendingGroupIds = new Set<ImGroupId>()
  private timer: ReturnType<typeof setTimeout> | undefined
  private isStopped = false

  constructor(
    private readonly groups: GroupConversations,
    private readonly writeDelay = 10_000,
  ) {}

  scheduleTopGroups(): void {
    for (const { imGroupId } of this.groups.conversationList.slice(0, maxCachedGroups))
      this.scheduleWrite(imGroupId)
  }

  scheduleWrite(imGroupId: ImGroupId): void {
    if (this.isStopped) return
    this.pendingGroupIds.add(imGroupId)
    this.timer ??= setTimeout(() => void this.write(), this.writeDelay)
  }

  /** The user has signed out: what arrives late must not count as the next one's. */
  stop(): void {
    this.isStopped = true
    clearTimeout(this.timer)
  }

  private async write(): Promise<void> {
    this.timer = undefined
    const listed = this.groups.conversationList.filter(({ imGroupId }) => this.pendingGroupIds.has(imGroupId))
    this.pendingGroupIds.clear()
    try {
      await Promise.all(listed.map((group) => updateUserGroupIntoIsar(toIsarGroupChat(group))))
    } catch (error) {
      inAppLogUtil.logError(`The groups are not stored: ${error}`)
    }
  }
}
