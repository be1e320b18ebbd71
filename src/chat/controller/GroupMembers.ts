import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import type { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ContactPersonDatabaseController } from '../../groups/ContactPersonDatabaseController'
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
  /** What the assistant is called in this group. */
  zorviNickName = 'Zorvi'

  private readonly storage = locator.find(StorageService)

  constructor(
    private readonly imGroupId: string,
    private readonly list: MessageList,
  ) {
    makeObservable(this, {
      groupUsers: observableRef,
      currentMember: observableRef,
      zorviNickName: observable,
    })
  }

  /** All but the assistant. */
  get humanMembers(): GroupUserBean[] {
    return this.groupUsers.filter(({ id, role_id }) => id !== assistantId && role_id !== assistantId)
  }

  /** False when the back end can't say; nobody is listed then. */
  async getGroupMembers(): Promise<boolean> {
    const { answer } = await ask(getGroupUsers, { group_id: this.imGroupId })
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
        usernick: this.storage.getZorviNick(this.imGroupId) || usernick,
        avatar_url: this.storage.getZorviAvatar(this.imGroupId) || avatar_url,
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
    if (conversationId !== this.imGroupId) return
    const { storage } = this
    storage.setZorviInfo(
      conversationId,
      nickname || storage.getZorviNick(conversationId),
      avatarUrl || storage.getZorviAvatar(conversationId),
    )
    runInAction(() => this.nameAll())
    if (isNicknameChanged) void this.getGroupMembers()
  }

  private nameAll(): void {
    for (const message of this.list.messages) this.name(message)
  }

  private noteAssistant(): void {
    const assistant = this.groupUsers.find((user) => user.id === assistantId)
    if (!assistant) return
    const { usernick, username, avatar_url: avatarUrl = '' } = assistant
    const nickname = usernick ?? username ?? ''
    this.zorviNickName = nickname || 'Zorvi'
    this.storage.setZorviInfo(this.imGroupId, nickname, avatarUrl)
  }
}
