import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import type { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { locator } from '../../core/ServiceLocator'
import { ContactPersonDatabaseController } from '../../groups/ContactPersonDatabaseController'
import type { GroupChat } from '../../model/group/GroupChat'
import { getGroupUsers } from '../../model/group/groupCalls'
import { assistantId } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import type { MessageList } from './MessageList'

/** Who is in the conversation, and what they are called here. */
export class GroupMembers {
  groupUsers: readonly GroupUserBean[] = []
  /** The signed-in user as a member. */
  currentMember: GroupUserBean | undefined

  constructor(
    private readonly group: GroupChat,
    private readonly list: MessageList,
  ) {
    makeObservable(this, { groupUsers: observableRef, currentMember: observableRef })
  }

  /** What the assistant is called in this group. */
  get zorviNickName(): string {
    return this.group.assistantName || 'Zorvi'
  }

  /** All but the assistant. */
  get humanMembers(): GroupUserBean[] {
    return this.groupUsers.filter(({ id, role_id }) => id !== assistantId && role_id !== assistantId)
  }

  /** False when the back end can't say; nobody is listed then. */
  async getGroupMembers(): Promise<boolean> {
    const { answer } = await ask(getGroupUsers, { group_id: this.group.imGroupId })
    runInAction(() => {
      this.groupUsers = answer?.users ?? []
      this.currentMember = answer?.current_user ?? this.currentMember
      this.noteAssistant()
      this.nameAll()
    })
    return answer !== undefined
  }

  /** The assistant goes by the name and picture it has here, people by the name that the user gives them. */
  name(message: GroupChatMessageModel): void {
    const { id, username, usernick, avatar_url } = message.sender_user ?? {}
    if (!id) return
    if (id === assistantId) {
      message.nameSender({
        usernick: this.group.assistantName || usernick,
        avatar_url: this.group.assistantAvatar || avatar_url,
      })
      return
    }
    const member = username ? undefined : this.groupUsers.find((user) => user.id === id)
    message.nameSender({
      ...(member && {
        username: member.username,
        usernick: member.usernick,
        avatar_url: member.avatar_url,
      }),
      user_remark: locator.maybeFind(ContactPersonDatabaseController)?.remarkNameOf(id),
    })
  }

  /** Somebody has given the assistant another name or picture in some group. */
  renameAssistant({ conversationId, isNicknameChanged, nickname, avatarUrl }: ZorviInfoEvent): void {
    const { group } = this
    if (conversationId !== group.imGroupId) return
    runInAction(() => {
      group.nameAssistant(nickname || group.assistantName, avatarUrl || group.assistantAvatar)
      this.nameAll()
    })
    if (isNicknameChanged) void this.getGroupMembers()
  }

  private nameAll(): void {
    for (const message of this.list.messages) this.name(message)
  }

  private noteAssistant(): void {
    const assistant = this.groupUsers.find((user) => user.id === assistantId)
    if (!assistant) return
    const { usernick, username, avatar_url: avatarUrl = '' } = assistant
    this.group.nameAssistant(usernick ?? username ?? '', avatarUrl)
  }
}
