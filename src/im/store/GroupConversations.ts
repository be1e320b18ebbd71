import { runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { showFailToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupType, readGroupExtension } from '../../model/group/GroupExtension'
import { getPersonaOptions } from '../../model/group/groupCalls'
import type { ImGroupId } from '../../model/group/ids'
import { setGroupMuted } from '../../model/group/settingCalls'
import type { ImClient, ImConversation } from '../../platform/im/ImClient'
import { pushService } from '../../platform/notifications/pushService'
import { deleteIsarUsersGroup } from '../cache/isarGroups'
import { gamesInPlay } from '../GamesInPlay'
import { fetchGroupId } from '../loadGroup'
import { storedGroups } from '../storedGroups'
import { GroupStore } from './GroupStore'
import { hasUnreadMention } from './hasUnreadMention'

/** How many groups at the top of the list may fetch messages that the phone hasn't got, to look for mentions. */
const maxGroupsToFetch = 30

/** The groups shown, in step with what the messaging client keeps on the phone; and what a user does with one. */
export class GroupConversations extends GroupStore {
  /** The last search for mentions; the next one waits for it. */
  private mentionSearch = Promise.resolve()

  constructor(readonly client: ImClient) {
    super()
  }

  /** Fills the screen with these groups, if the phone has them, and then reads all: that takes longer. */
  async showTopGroupsFirst(ids: readonly ImGroupId[]): Promise<void> {
    const first = this.updateGroups(
      (await this.client.conversations(ids)).filter(this.createVisibilityFilter()),
    )
    if (first.length > 0) {
      this.setConversationList(first)
      await new Promise((drawn) => setTimeout(drawn, 200))
    }
    await this.refresh()
  }

  /** Reads all conversations of the phone again. */
  async refresh(): Promise<void> {
    const before = this.conversationList
    const isWanted = this.createVisibilityFilter()
    const groups: GroupChat[] = []
    for await (const part of this.client.conversationBatches()) {
      groups.push(...this.updateGroups(part.filter(isWanted)))
    }
    this.setConversationList(groups, before)
    // It reads messages of many groups: after the list is drawn.
    setTimeout(() => this.findMentions(), 200)
  }

  /** Reads these conversations of the phone again. */
  async getNewGroupInfo(...imGroupIds: ImGroupId[]): Promise<void> {
    this.updateConversations((await this.client.conversations(imGroupIds)).filter(isAvailable))
  }

  /** Messages are gone, and with them perhaps the mention that the list tells of. */
  async refreshAfterRecall(imGroupId: ImGroupId): Promise<void> {
    await this.getNewGroupInfo(imGroupId)
    const group = this.getGroup(imGroupId)
    if (!group.hasUnreadMention) return
    runInAction(() => {
      group.hasUnreadMention = undefined
    })
    this.findMention(group)
  }

  /** Asks who the assistant is in the group. */
  async getZorviGroupPersona(imGroupId: ImGroupId): Promise<void> {
    const { data } = await ask(getPersonaOptions, { third_group_id: imGroupId })
    if (!data) return
    runInAction(() => {
      this.getGroup(imGroupId).zorviPersona = data
    })
  }

  /** Asks the service for the group's name and picture, and whether it is muted. */
  async refreshTargetAvatar(imGroupId: ImGroupId): Promise<void> {
    await this.client.fetchGroup(imGroupId)
    await this.getNewGroupInfo(imGroupId)
  }

  async setRead(imGroupId: ImGroupId): Promise<void> {
    void pushService.clearNotification(imGroupId)
    await this.client.markAllRead(imGroupId)
    await this.removeReadStatus(imGroupId)
  }

  /** The user is looking at the newest messages. What the phone has yet to fetch stays unread. */
  async setSeen(imGroupId: ImGroupId): Promise<void> {
    void pushService.clearNotification(imGroupId)
    await this.client.markSeen(imGroupId)
    await this.removeReadStatus(imGroupId)
  }

  /** Marks the group as unread until it is opened, whatever its messages are. */
  async setUnRead(imGroupId: ImGroupId): Promise<void> {
    await this.updateExtension(imGroupId, (notes) => ({ ...notes, isRead: '0' }))
  }

  /** Takes that mark away. */
  async removeReadStatus(imGroupId: ImGroupId): Promise<void> {
    await this.updateExtension(imGroupId, ({ isRead: _, ...notes }) => notes)
  }

  /** The user leaves the conversation, having seen it all; the others learn of it when there is a connection. */
  async refreshUnread(imGroupId: ImGroupId): Promise<void> {
    // Both mark what is here now: what comes a moment later has not been seen.
    const told = this.client.sendReadReceipt(imGroupId).catch(() => {})
    await this.setSeen(imGroupId)
    await told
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
   * "1" mutes the group, "0" lets it be heard again. The back end pushes no messages of a muted one: when it can't be
   * told, all is as before, and the user knows.
   */
  async setGroupMessageNotification(imGroupId: ImGroupId, silence: '0' | '1'): Promise<void> {
    await this.updateExtension(imGroupId, (notes) => ({ ...notes, silence }))
    const group_id = await fetchGroupId(this.getGroup(imGroupId))
    const reply = await ask(setGroupMuted, { group_id, is_disturb: Number(silence) })
    if (isSuccessful(reply)) return
    showFailToast(errorMessageFor(reply))
    await this.updateExtension(imGroupId, (notes) => ({ ...notes, silence: silence === '1' ? '0' : '1' }))
    // Perhaps only the answer got lost. The service knows what holds, and tells it now or at the next login.
    await this.refreshTargetAvatar(imGroupId).catch(() => {})
  }

  async getGroupMessageNotification(imGroupId: ImGroupId): Promise<string> {
    return (await this.client.conversation(imGroupId)).extension.silence ?? '0'
  }

  /**
   * Deletes the conversation for this user; the next message brings it back. False when the service could not be
   * reached: nothing has changed then.
   */
  async deleteConversation(imGroupId: ImGroupId, { deleteMessages = true } = {}): Promise<boolean> {
    try {
      await this.client.deleteConversation(imGroupId, { withMessages: deleteMessages })
      // Something has arrived meanwhile.
      if ((await this.client.conversations([imGroupId])).some(isAvailable)) {
        await this.refreshAfterRecall(imGroupId)
        return true
      }
    } catch (error) {
      inAppLogUtil.logError(`agora: The conversation can't be deleted: ${error}`)
      return false
    }
    storedGroups.setDeleteConversation(imGroupId)
    this.removeGroup(imGroupId)
    return true
  }

  /** The user has left the group. */
  async removeTargetMessage(imGroupId: ImGroupId): Promise<void> {
    await this.client.deleteLocalConversation(imGroupId)
    this.removeGroup(imGroupId)
  }

  /** Takes the group from the list, now and at the next start. */
  removeGroup(imGroupId: ImGroupId): void {
    this.removeFromList(imGroupId)
    void pushService.clearNotification(imGroupId)
    gamesInPlay().removeGroup(imGroupId)
    deleteIsarUsersGroup(imGroupId).catch((error) =>
      inAppLogUtil.logError(`The stored group can't be deleted: ${error}`),
    )
  }

  private createVisibilityFilter(): (conversation: ImConversation) => boolean {
    const deleted = storedGroups.getDeleteConversation().split(',')
    return (conversation) => isAvailable(conversation) && !deleted.includes(conversation.id)
  }

  private async updateExtension(
    imGroupId: ImGroupId,
    change: (notes: Record<string, string>) => Record<string, string>,
  ): Promise<void> {
    const { extension } = await this.client.conversation(imGroupId)
    await this.client.setExtension(imGroupId, change(extension))
    await this.getNewGroupInfo(imGroupId)
  }

  /** Looks where nobody has looked yet: of what arrives later, the receiver notes it. */
  private findMentions(): void {
    for (const group of this.conversationList) if (group.unreadCount > 0) this.findMention(group)
  }

  /** One after the other: each may read much. */
  private findMention(group: GroupChat): void {
    if (group.hasUnreadMention !== undefined) return
    this.mentionSearch = this.mentionSearch.then(async () => {
      // A finger that scrolls the list comes first.
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: 200 }))
      if (group.hasUnreadMention !== undefined) return
      try {
        const mayFetch = this.conversationList.indexOf(group) < maxGroupsToFetch
        const isFound = await hasUnreadMention(this.client, group.imGroupId, mayFetch)
        runInAction(() => {
          // Meanwhile somebody may have mentioned the user, or the user has read it all.
          group.hasUnreadMention ||= isFound && group.unreadCount > 0
        })
      } catch (error) {
        inAppLogUtil.logError(`agora: Mentions can't be looked for: ${error}`)
      }
    })
  }
}

/** The phone may hold nothing of it, or a game that the back end has deleted. */
function isAvailable({ group, latestMessage }: ImConversation): boolean {
  const { group_type, game_is_del } = readGroupExtension(group?.extension ?? '')
  return (group ?? latestMessage) !== undefined && !(group_type === GroupType.game && game_is_del === true)
}
