import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupConversations } from '../store/GroupConversations'
import { keptGroup, updateUserGroupIntoIsar } from './isarGroups'

/** About what the list shows before it is scrolled. */
const keptGroups = 20

/** Writes down how the top of the list looks, for the next start; a while later, so that nobody waits for it. */
export class GroupCacheWriter {
  private readonly stale = new Set<ImGroupId>()
  private timer: ReturnType<typeof setTimeout> | undefined
  private isOver = false

  constructor(
    private readonly groups: GroupConversations,
    private readonly delay = 10_000,
  ) {}

  keepTop(): void {
    for (const { imGroupId } of this.groups.conversationList.slice(0, keptGroups)) this.keep(imGroupId)
  }

  keep(imGroupId: ImGroupId): void {
    if (this.isOver) return
    this.stale.add(imGroupId)
    this.timer ??= setTimeout(() => void this.write(), this.delay)
  }

  /** The user has signed out: what arrives late must not count as the next one's. */
  stop(): void {
    this.isOver = true
    clearTimeout(this.timer)
  }

  private async write(): Promise<void> {
    this.timer = undefined
    const listed = this.groups.conversationList.filter(({ imGroupId }) => this.stale.has(imGroupId))
    this.stale.clear()
    try {
      await Promise.all(listed.map((group) => updateUserGroupIntoIsar(keptGroup(group))))
    } catch (error) {
      inAppLogUtil.logError(`The groups are not stored: ${error}`)
    }
  }
}
