import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { GroupConversations } from '../store/GroupConversations'
import { updateUserGroupIntoIsar } from './isarGroups'

/** About what the list shows before it is scrolled. */
const keptGroups = 20

/** Writes down how the top of the list looks, for the next start; a while later, so that nobody waits for it. */
export class GroupCacheWriter {
  private readonly stale = new Set<string>()
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly groups: GroupConversations,
    private readonly delay = 10_000,
  ) {}

  keepTop(): void {
    for (const { id } of this.groups.conversationList.slice(0, keptGroups)) this.keep(id)
  }

  keep(groupId: string): void {
    this.stale.add(groupId)
    this.timer ??= setTimeout(() => void this.write(), this.delay)
  }

  stop(): void {
    clearTimeout(this.timer)
    this.stale.clear()
  }

  private async write(): Promise<void> {
    this.timer = undefined
    const listed = this.groups.conversationList.filter(({ id }) => this.stale.has(id))
    this.stale.clear()
    try {
      for (const { id, isPinned } of listed) {
        await updateUserGroupIntoIsar({
          groupAgoraId: id,
          groupName: this.groups.groupNameMap.get(id) ?? '',
          lastMessage: this.groups.lastMessageMap.get(id),
          unreadCount: this.groups.unreadCountMap.get(id) ?? 0,
          avatars: this.groups.groupAvatarMap.get(id) ?? [],
          extension: (await this.groups.client.group(id))?.extension,
          isPinned,
        })
      }
    } catch (error) {
      inAppLogUtil.logError(`isar:同步本地数据库失败${error}`)
    }
  }
}
