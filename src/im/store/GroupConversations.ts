import { runInAction } from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImClient, ImConversation } from '../../platform/im/ImClient'
import { deleteIsarUsersGroup } from '../cache/isarGroups'
import { GroupType, readGroupExtension } from '../readGroupExtension'
import { GroupStore, type ListedConversation } from './GroupStore'
import { hasUnreadMention } from './hasUnreadMention'

/** The groups shown, in step with what the messaging client keeps on the phone; and what a user does with one. */
export class GroupConversations extends GroupStore {
  /** Groups with new messages that the user sees already. */
  private readonly arriving = new Set<string>()

  constructor(readonly client: ImClient) {
    super()
  }

  /** Fills the screen with these groups, if the phone has them, and then reads all: that takes longer. */
  async showFirst(ids: readonly string[]): Promise<void> {
    const first = this.takeIn((await this.client.conversations(ids)).filter(this.isWanted()))
    if (first.length > 0) {
      this.showAll(first)
      await new Promise((drawn) => setTimeout(drawn, 200))
    }
    await this.refresh()
  }

  /** Reads all conversations of the phone again. */
  async refresh(): Promise<void> {
    const before = this.conversationList
    const isWanted = this.isWanted()
    const entries: ListedConversation[] = []
    for await (const part of this.client.conversationParts()) {
      entries.push(...this.takeIn(part.filter(isWanted)))
    }
    this.showAll(entries, before)
    // It reads messages of many groups: after the list is drawn.
    setTimeout(() => {
      this.findMentions().catch((error) => inAppLogUtil.logError(`agora: 查找@我失败 ${error}`))
    }, 200)
  }

  /** Reads these conversations of the phone again. */
  async getNewGroupInfo(...groupIds: string[]): Promise<void> {
    this.show((await this.client.conversations(groupIds)).filter(isPresent))
  }

  /** Asks the service for the group's name and picture. */
  async refreshTargetAvatar(groupId: string): Promise<void> {
    await this.client.fetchGroup(groupId)
    await this.getNewGroupInfo(groupId)
  }

  async setRead(groupId: string): Promise<void> {
    await this.client.markAllRead(groupId)
    await this.removeReadStatus(groupId)
  }

  /** Marks the group as unread until it is opened, whatever its messages are. */
  async setUnRead(groupId: string): Promise<void> {
    await this.note(groupId, (notes) => ({ ...notes, isRead: '0' }))
  }

  /** Takes that mark away. */
  async removeReadStatus(groupId: string): Promise<void> {
    await this.note(groupId, ({ isRead: _, ...notes }) => notes)
  }

  /** The user leaves the conversation, having seen it all; the others learn of it when there is a connection. */
  async refreshUnread(groupId: string): Promise<void> {
    await this.client.markAllRead(groupId)
    await this.getNewGroupInfo(groupId)
    await this.client.sendReadReceipt(groupId).catch(() => {})
  }

  /** For messages that arrive in the conversation that is open: once for all that come together. */
  markArrivedRead(groupId: string): void {
    if (this.arriving.has(groupId)) return
    this.arriving.add(groupId)
    setTimeout(async () => {
      this.arriving.delete(groupId)
      try {
        await this.client.markAllRead(groupId)
        await this.getNewGroupInfo(groupId)
      } catch (error) {
        inAppLogUtil.logError(`agora: ${error}`)
      }
    }, 100)
  }

  /** Pins the conversation, or unpins a pinned one. */
  async setPinConversation(groupId: string): Promise<void> {
    await this.client.setPinned(groupId, !(await this.getPinConversation(groupId)))
    await this.getNewGroupInfo(groupId)
  }

  async getPinConversation(groupId: string): Promise<boolean> {
    return (await this.client.conversation(groupId)).isPinned
  }

  pinned(groupId: string): boolean {
    return this.conversationList.some(({ id, isPinned }) => id === groupId && isPinned)
  }

  /** "1" mutes the group on this phone, "0" lets it be heard again. */
  async setGroupMessageNotification(groupId: string, silence: '0' | '1'): Promise<void> {
    await this.note(groupId, (notes) => ({ ...notes, silence }))
  }

  async getGroupMessageNotification(groupId: string): Promise<string> {
    return (await this.client.conversation(groupId)).extension.silence ?? '0'
  }

  /**
   * Deletes the conversation for this user; the next message brings it back. False when the service could not be
   * reached: nothing has changed then.
   */
  async deleteConversation(groupId: string, { deleteMessages = true } = {}): Promise<boolean> {
    const options = { withMessages: deleteMessages }
    try {
      await this.client.deleteServerConversation(groupId, options)
      await this.client.deleteConversation(groupId, options)
    } catch (error) {
      inAppLogUtil.logError(`agora: 删除会话异常 ${error}`)
      return false
    }
    locator.find(StorageService).setDeleteConversation(groupId)
    this.forget(groupId)
    return true
  }

  /** The group is no longer the user's, or no longer there. */
  async removeTargetMessage(groupId: string): Promise<void> {
    await this.client.deleteConversation(groupId, { withMessages: true })
    this.forget(groupId)
  }

  private isWanted(): (conversation: ImConversation) => boolean {
    const deleted = locator.find(StorageService).getDeleteConversation().split(',')
    return (conversation) => isPresent(conversation) && !deleted.includes(conversation.id)
  }

  private forget(groupId: string): void {
    this.drop(groupId)
    deleteIsarUsersGroup(groupId).catch((error) => inAppLogUtil.logError(`deleteIsarUsersGroup:${error}`))
  }

  private async note(
    groupId: string,
    change: (notes: Record<string, string>) => Record<string, string>,
  ): Promise<void> {
    const { extension } = await this.client.conversation(groupId)
    await this.client.setExtension(groupId, change(extension))
    await this.getNewGroupInfo(groupId)
  }

  /** Looks where nobody has looked yet: of what arrives later, the receiver notes it. */
  private async findMentions(): Promise<void> {
    for (const { id } of this.conversationList) {
      const unreadCount = this.unreadCountMap.get(id) ?? 0
      if (unreadCount === 0 || this.mentionMeMap.has(id)) continue
      runInAction(() => this.mentionMeMap.set(id, false))
      const isMentioned = await hasUnreadMention(this.client, id, unreadCount)
      if (isMentioned) runInAction(() => this.mentionMeMap.set(id, true))
    }
  }
}

/** The phone may hold nothing of it, or a game that the back end has deleted. */
function isPresent({ group, latestMessage }: ImConversation): boolean {
  const { group_type, game_is_del } = readGroupExtension(group?.extension ?? '')
  return (group ?? latestMessage) !== undefined && !(group_type === GroupType.game && game_is_del === true)
}
