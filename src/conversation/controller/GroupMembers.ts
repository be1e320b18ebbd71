import { reaction, runInAction } from 'mobx'
import type { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { locator } from '../../core/ServiceLocator'
import { loadMembers } from '../../im/loadMembers'
import type { GroupChat } from '../../model/group/GroupChat'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import type { MessageList } from './MessageList'

/** The members of a conversation, and the names to show for them. */
export class GroupMembers {
  constructor(
    private readonly group: GroupChat,
    private readonly list: MessageList,
  ) {}

  get groupUsers(): readonly GroupUserBean[] {
    return this.group.members
  }

  /** The signed-in user as a member. */
  get currentMember(): GroupUserBean | undefined {
    return this.group.currentMember
  }

  /** The assistant's name in this group. */
  get zorviNickName(): string {
    return this.group.assistantName || 'Zorvi'
  }

  /** Updates sender names when the user changes a contact's nickname. Returns an unsubscribe function. */
  watchRemarkNames(): () => void {
    const contacts = locator.maybeFind(ContactPersonDatabaseController)
    return reaction(
      () => contacts?.remarkNames,
      () => runInAction(() => this.applyAllSenderNames()),
    )
  }

  /** Returns false if the members couldn't be loaded. */
  async getGroupMembers(): Promise<boolean> {
    const { data } = await loadMembers(this.group)
    runInAction(() => this.applyAllSenderNames())
    return data !== undefined
  }

  /**
   * Shows the assistant with its name and avatar in this group, and members by the nickname that the user has given
   * them.
   */
  applySenderName(message: GroupChatMessageModel): void {
    const { id, username, usernick, avatar_url } = message.sender_user ?? {}
    if (!id) return
    if (id === assistantId) {
      message.updateSender({
        usernick: this.group.assistantName || usernick,
        avatar_url: this.group.assistantAvatar || avatar_url,
      })
      return
    }
    // Some messages lack the sender's name. Take it from the list of members.
    const member = username ? undefined : this.groupUsers.find((user) => user.id === id)
    message.updateSender({
      ...(member && {
        username: member.username,
        usernick: member.usernick,
        avatar_url: member.avatar_url,
      }),
      user_remark: locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id),
    })
  }

  /** Updates the assistant's name and avatar if they were changed for this group. */
  handleAssistantChange({ conversationId, isNicknameChanged, nickname, avatarUrl }: ZorviInfoEvent): void {
    const { group } = this
    if (conversationId !== group.imGroupId) return
    runInAction(() => {
      group.setAssistantProfile(nickname || group.assistantName, avatarUrl || group.assistantAvatar)
      this.applyAllSenderNames()
    })
    if (isNicknameChanged) void this.getGroupMembers()
  }

  private applyAllSenderNames(): void {
    for (const message of this.list.messages) this.applySenderName(message)
  }
}
