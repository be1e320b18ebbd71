import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { ImGroupId } from '../../model/group/ids'
import type { SyncedGroupStore } from '../store/SyncedGroupStore'
import { toIsarGroupChat, updateUserGroupIntoIsar } from './isarGroups'

/** About as many as fit on the first screen. */
const maxCachedGroups = 20

/** Caches the top of the list of chats for the next start. Writes are delayed, so that they don't slow down the app. */
export class GroupCacheWriter {
  private readonly pendingGroupIds = new Set<ImGroupId>()
  private timer: ReturnType<typeof setTimeout> | undefined
  private isStopped = false

  constructor(
    private readonly groups: SyncedGroupStore,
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

  /** Call this on sign-out. Otherwise, late writes would end up in the next user's cache. */
  stop(): void {
    this.isStopped = true
    clearTimeout(this.timer)
  }

  private async write(): Promise<void> {
    this.timer = undefined
    const groups = this.groups.conversationList.filter(({ imGroupId }) => this.pendingGroupIds.has(imGroupId))
    this.pendingGroupIds.clear()
    try {
      await Promise.all(groups.map((group) => updateUserGroupIntoIsar(toIsarGroupChat(group))))
    } catch (error) {
      inAppLogUtil.logError(`The groups can't be cached: ${error}`)
    }
  }
}
