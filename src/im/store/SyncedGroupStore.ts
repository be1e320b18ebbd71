import { runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { showFailToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupType, parseGroupExtension } from '../../model/group/GroupExtension'
import { getAssistantPersona } from '../../model/group/groupEndpoints'
import type { ImGroupId } from '../../model/group/ids'
import { setGroupMuted } from '../../model/group/settingEndpoints'
import type { ImClient, ImConversation } from '../../platform/im/ImClient'
import { pushService } from '../../platform/notifications/pushService'
import { deleteIsarUsersGroup } from '../cache/isarGroups'
import { fetchGroupId } from '../loadMembers'
import { soloGames } from '../SoloGames'
import { storedChatListState } from '../storedChatListState'
import { GroupStore } from './GroupStore'
import { searchForUnreadMention } from './searchForUnreadMention'

/** Number of groups at the top of the list that may fetch messages from the service to find mentions. */
const maxGroupsToFetch = 30

/** Gives the list time to render, in ms. */
const renderDelay = 200

/** Keeps the groups in sync with the messaging client's local data. Also implements what users do with a group. */
export class SyncedGroupStore extends GroupStore {
  /** Queue of searches for mentions. */
  private mentionSearch = Promise.resolve()

  constructor(readonly client: ImClient) {
    super()
  }

  /** Shows these groups first, which fill the screen, because reading all groups takes longer. */
  async showTopGroupsFirst(ids: readonly ImGroupId[]): Promise<void> {
    const topGroups = this.updateGroups(
      (await this.client.conversations(ids)).filter(this.createVisibilityFilter()),
    )
    if (topGroups.length > 0) {
      this.setConversationList(topGroups)
      await new Promise((resolve) => setTimeout(resolve, renderDelay))
    }
    await this.refresh()
  }

  /** Reloads all conversations from the device. */
  async refresh(): Promise<void> {
    const previousList = this.conversationList
    const isVisible = this.createVisibilityFilter()
    const groups: GroupChat[] = []
    for await (const batch of this.client.conversationBatches()) {
      groups.push(...this.updateGroups(batch.filter(isVisible)))
    }
    this.setConversationList(groups, previousList)
    // Delayed, because the search reads messages of many groups.
    setTimeout(() => this.findMentions(), renderDelay)
  }

  /** Reloads these conversations from the device. */
  async getNewGroupInfo(...imGroupIds: ImGroupId[]): Promise<void> {
    this.updateConversations((await this.client.conversations(imGroupIds)).filter(isAvailable))
  }

  /** Updates the group after messages were removed. If it had an unread mention, checks whether there still is one. */
  async refreshAfterRecall(imGroupId: ImGroupId): Promise<void> {
    await this.getNewGroupInfo(imGroupId)
    const group = this.getGroup(imGroupId)
    if (!group.hasUnreadMention) return
    runInAction(() => {
      group.hasUnreadMention = undefined
    })
    this.findMention(group)
  }

  /** Fetches the assistant's persona in the group. */
  async getZorviGroupPersona(imGroupId: ImGroupId): Promise<void> {
    const { data } = await ask(getAssistantPersona, { third_group_id: imGroupId })
    if (!data) return
    runInAction(() => {
      this.getGroup(imGroupId).zorviPersona = data
    })
  }

  /** Fetches the group's name, avatar and muted state from the messaging service. */
  async refreshTargetAvatar(imGroupId: ImGroupId): Promise<void> {
    await this.client.fetchGroup(imGroupId)
    await this.getNewGroupInfo(imGroupId)
  }

  async setRead(imGroupId: ImGroupId): Promise<void> {
    void pushService.clearNotification(imGroupId)
    await this.client.markAllRead(imGroupId)
    await this.removeReadStatus(imGroupId)
  }

  /** Marks the messages on this device as read. Messages that it hasn't fetched yet stay unread. */
  async markStoredRead(imGroupId: ImGroupId): Promise<void> {
    void pushService.clearNotification(imGroupId)
    await this.client.markStoredRead(imGroupId)
    await this.removeReadStatus(imGroupId)
  }

  /** Marks the group as unread until it's opened, even if all messages are read. */
  async setUnRead(imGroupId: ImGroupId): Promise<void> {
    await this.updateExtension(imGroupId, (extension) => ({ ...extension, isRead: '0' }))
  }

  /** Undoes `setUnRead`. */
  async removeReadStatus(imGroupId: ImGroupId): Promise<void> {
    await this.updateExtension(imGroupId, ({ isRead: _, ...extension }) => extension)
  }

  /** Call this when the user leaves the conversation. Marks it as read and sends a read receipt. */
  async refreshUnread(imGroupId: ImGroupId): Promise<void> {
    // Start the request first, so that messages that arrive a moment later stay unread.
    const readReceipt = this.client.sendReadReceipt(imGroupId).catch(() => {})
    await this.markStoredRead(imGroupId)
    await readReceipt
    if (this.getGroup(imGroupId).unreadCount > 0) await this.getNewGroupInfo(imGroupId)
  }

  /** Pins the conversation, or unpins a pinned one. */
  async setPinConversation(imGroupId: ImGroupId): Promise<void> {
    await this.client.setPinned(imGroupId, !(await this.getPinConversation(imGroupId)))
    await this.getNewGroupInfo(imGroupId)
  }

  async getPinConversation(imGroupId: ImGroupId): Promise<boolean> {
    return (await this.client.conversation(imGroupId)).isPinned
  }

  pinned(imGroupId: ImGroupId): boolean {
    return this.getGroup(imGroupId).isPinned
  }

  /**
   * "1" mutes the group, "0" unmutes it. The back end has to know, because it sends the push notifications. If the
   * request fails, this undoes the change and shows an error.
   */
  async setGroupMessageNotification(imGroupId: ImGroupId, silence: '0' | '1'): Promise<void> {
    await this.updateExtension(imGroupId, (extension) => ({ ...extension, silence }))
    const group_id = await fetchGroupId(this.getGroup(imGroupId))
    const response = await ask(setGroupMuted, { group_id, is_disturb: Number(silence) })
    if (isSuccessful(response)) return
    showFailToast(errorMessageFor(response))
    await this.updateExtension(imGroupId, (extension) => ({
      ...extension,
      silence: silence === '1' ? '0' : '1',
    }))
    // Maybe only the response got lost. The messaging service syncs the actual state now, or at the next login.
    await this.refreshTargetAvatar(imGroupId).catch(() => {})
  }

  async getGroupMessageNotification(imGroupId: ImGroupId): Promise<string> {
    return (await this.client.conversation(imGroupId)).extension.silence ?? '0'
  }

  /**
   * Deletes the conversation for this user until the next message arrives. Resolves to false, without any changes, if
   * the service can't be reached.
   */
  async deleteConversation(imGroupId: ImGroupId, { deleteMessages = true } = {}): Promise<boolean> {
    try {
      await this.client.deleteConversation(imGroupId, { withMessages: deleteMessages })
      // A message that has arrived in the meantime keeps the conversation.
      if ((await this.client.conversations([imGroupId])).some(isAvailable)) {
        await this.refreshAfterRecall(imGroupId)
        return true
      }
    } catch (error) {
      inAppLogUtil.logError(`agora: The conversation can't be deleted: ${error}`)
      return false
    }
    storedChatListState.setDeleteConversation(imGroupId)
    this.removeFromListAndCache(imGroupId)
    return true
  }

  /** Removes a group that the user has left. */
  async removeTargetMessage(imGroupId: ImGroupId): Promise<void> {
    await this.client.deleteLocalConversation(imGroupId)
    this.removeFromListAndCache(imGroupId)
  }

  /** Removes the group from the list, and from the cache that the app shows when it starts. */
  removeFromListAndCache(imGroupId: ImGroupId): void {
    this.removeFromList(imGroupId)
    void pushService.clearNotification(imGroupId)
    soloGames().forgetGroup(imGroupId)
    deleteIsarUsersGroup(imGroupId).catch((error) =>
      inAppLogUtil.logError(`The stored group can't be deleted: ${error}`),
    )
  }

  private createVisibilityFilter(): (conversation: ImConversation) => boolean {
    const deleted = storedChatListState.getDeleteConversation().split(',')
    return (conversation) => isAvailable(conversation) && !deleted.includes(conversation.id)
  }

  private async updateExtension(
    imGroupId: ImGroupId,
    change: (extension: Record<string, string>) => Record<string, string>,
  ): Promise<void> {
    const { extension } = await this.client.conversation(imGroupId)
    await this.client.setExtension(imGroupId, change(extension))
    await this.getNewGroupInfo(imGroupId)
  }

  /**
   * Looks for unread mentions in the messages that are already stored. `MessageReceiver` checks those that arrive
   * later.
   */
  private findMentions(): void {
    for (const group of this.conversationList) if (group.unreadCount > 0) this.findMention(group)
  }

  /** Queues the search for an unread mention in a group that hasn't been searched yet. Each may read many messages. */
  private findMention(group: GroupChat): void {
    if (group.hasUnreadMention !== undefined) return
    this.mentionSearch = this.mentionSearch.then(async () => {
      // Scrolling has priority.
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: 200 }))
      if (group.hasUnreadMention !== undefined) return
      try {
        const mayFetch = this.conversationList.indexOf(group) < maxGroupsToFetch
        const isFound = await searchForUnreadMention(this.client, group.imGroupId, mayFetch)
        runInAction(() => {
          // During the search, a new mention may have arrived, or the user may have read all messages.
          group.hasUnreadMention ||= isFound && group.unreadCount > 0
        })
      } catch (error) {
        inAppLogUtil.logError(`agora: The search for mentions failed: ${error}`)
      }
    })
  }
}

/** False for conversations without any data on this device, and for deleted games. */
function isAvailable({ group, latestMessage }: ImConversation): boolean {
  const { group_type, game_is_del } = parseGroupExtension(group?.extension ?? '')
  const hasData = (group ?? latestMessage) !== undefined
  const isDeletedGame = group_type === GroupType.game && game_is_del === true
  return hasData && !isDeletedGame
}
