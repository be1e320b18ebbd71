import { runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isDone } from '../../core/api/isDone'
import { showFailToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { failureText } from '../../l10n/failureText'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupType, readGroupExtension } from '../../model/group/GroupExtension'
import { getPersonaOptions } from '../../model/group/groupCalls'
import type { ImGroupId } from '../../model/group/ids'
import { setGroupDisturb } from '../../model/group/settingCalls'
import type { ImClient, ImConversation } from '../../platform/im/ImClient'
import { pushService } from '../../platform/notifications/pushService'
import { deleteIsarUsersGroup } from '../cache/isarGroups'
import { gamesInPlay } from '../GamesInPlay'
import { groupIdOf } from '../loadGroup'
import { storedGroups } from '../storedGroups'
import { GroupStore } from './GroupStore'
import { hasUnreadMention } from './hasUnreadMention'

/** How many groups at the top of the list may fetch messages that the phone hasn't got, to look for mentions. */
const soonInSight = 30

/** The groups shown, in step with what the messaging client keeps on the phone; and what a user does with one. */
export class GroupConversations extends GroupStore {
  /** The last search for mentions; the next one waits for it. */
  private search = Promise.resolve()

  constructor(readonly client: ImClient) {
    super()
  }

  /** Fills the screen with these groups, if the phone has them, and then reads all: that takes longer. */
  async showFirst(ids: readonly ImGroupId[]): Promise<void> {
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
    const groups: GroupChat[] = []
    for await (const part of this.client.conversationParts()) {
      groups.push(...this.takeIn(part.filter(isWanted)))
    }
    this.showAll(groups, before)
    // It reads messages of many groups: after the list is drawn.
    setTimeout(() => this.findMentions(), 200)
  }

  /** Reads these conversations of the phone again. */
  async getNewGroupInfo(...imGroupIds: ImGroupId[]): Promise<void> {
    this.show((await this.client.conversations(imGroupIds)).filter(isPresent))
  }

  /** Messages are gone, and with them perhaps the mention that the list tells of. */
  async takeBack(imGroupId: ImGroupId): Promise<void> {
    await this.getNewGroupInfo(imGroupId)
    const group = this.groupOf(imGroupId)
    if (!group.isMentioned) return
    runInAction(() => {
      group.isMentioned = undefined
    })
    this.findMention(group)
  }

  /** Asks who the assistant is in the group. */
  async getZorviGroupPersona(imGroupId: ImGroupId): Promise<void> {
    const { answer } = await ask(getPersonaOptions, { third_group_id: imGroupId })
    if (!answer) return
    runInAction(() => {
      this.groupOf(imGroupId).zorviPersona = answer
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
    await this.note(imGroupId, (notes) => ({ ...notes, isRead: '0' }))
  }

  /** Takes that mark away. */
  async removeReadStatus(imGroupId: ImGroupId): Promise<void> {
    await this.note(imGroupId, ({ isRead: _, ...notes }) => notes)
  }

  /** The user leaves the conversation, having seen it all; the others learn of it when there is a connection. */
  async refreshUnread(imGroupId: ImGroupId): Promise<void> {
    // Both mark what is here now: what comes a moment later has not been seen.
    const told = this.client.sendReadReceipt(imGroupId).catch(() => {})
    await this.setSeen(imGroupId)
    await told
    if (this.groupOf(imGroupId).unreadCount > 0) await this.getNewGroupInfo(imGroupId)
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
    return this.groupOf(imGroupId).isPinned
  }

  /**
   * "1" mutes the group, "0" lets it be heard again. The back end pushes no messages of a muted one: when it can't be
   * told, all is as before, and the user knows.
   */
  async setGroupMessageNotification(imGroupId: ImGroupId, silence: '0' | '1'): Promise<void> {
    await this.note(imGroupId, (notes) => ({ ...notes, silence }))
    const group_id = await groupIdOf(this.groupOf(imGroupId))
    const reply = await ask(setGroupDisturb, { group_id, is_disturb: Number(silence) })
    if (isDone(reply)) return
    showFailToast(failureText(reply))
    await this.note(imGroupId, (notes) => ({ ...notes, silence: silence === '1' ? '0' : '1' }))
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
      if ((await this.client.conversations([imGroupId])).some(isPresent)) {
        await this.takeBack(imGroupId)
        return true
      }
    } catch (error) {
      inAppLogUtil.logError(`agora: The conversation can't be deleted: ${error}`)
      return false
    }
    storedGroups.setDeleteConversation(imGroupId)
    this.forget(imGroupId)
    return true
  }

  /** The user has left the group. */
  async removeTargetMessage(imGroupId: ImGroupId): Promise<void> {
    await this.client.deleteLocalConversation(imGroupId)
    this.forget(imGroupId)
  }

  /** Takes the group from the list, now and at the next start. */
  forget(imGroupId: ImGroupId): void {
    this.drop(imGroupId)
    void pushService.clearNotification(imGroupId)
    gamesInPlay().end(imGroupId)
    deleteIsarUsersGroup(imGroupId).catch((error) =>
      inAppLogUtil.logError(`The stored group can't be deleted: ${error}`),
    )
  }

  private isWanted(): (conversation: ImConversation) => boolean {
    const deleted = storedGroups.getDeleteConversation().split(',')
    return (conversation) => isPresent(conversation) && !deleted.includes(conversation.id)
  }

  private async note(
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
    if (group.isMentioned !== undefined) return
    this.search = this.search.then(async () => {
      // A finger that scrolls the list comes first.
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: 200 }))
      if (group.isMentioned !== undefined) return
      try {
        const mayFetch = this.conversationList.indexOf(group) < soonInSight
        const isFound = await hasUnreadMention(this.client, group.imGroupId, mayFetch)
        runInAction(() => {
          // Meanwhile somebody may have mentioned the user, or the user has read it all.
          group.isMentioned ||= isFound && group.unreadCount > 0
        })
      } catch (error) {
        inAppLogUtil.logError(`agora: Mentions can't be looked for: ${error}`)
      }
    })
  }
}

/** The phone may hold nothing of it, or a game that the back end has deleted. */
function isPresent({ group, latestMessage }: ImConversation): boolean {
  const { group_type, game_is_del } = readGroupExtension(group?.extension ?? '')
  return (group ?? latestMessage) !== undefined && !(group_type === GroupType.game && game_is_del === true)
}
