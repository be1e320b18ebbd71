import { runInAction } from 'mobx'
import type { ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isAnswered } from '../core/api/isAnswered'
import { memoryOfRequests } from '../core/api/RequestNames'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
import { onNetworkBack } from '../core/onNetworkBack'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { groupIdOf, loadMembers } from '../im/loadGroup'
import { failureText } from '../l10n/failureText'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupId } from '../model/group/ids'
import { addMembers, createGroup } from '../model/group/memberCalls'
import type { SearchUserBean } from '../model/person/SearchUserBean'
import { GroupManageUtils } from './GroupManageUtils'
import { leaveGroup } from './leaveGroup'
import { storedRoles } from './storedRoles'

/** How the back end finds an account. */
export type Invitee = Pick<SearchUserBean, 'registration_credential' | 'auth_type'>

/** A group on its way. It is made once, however often inviting its people has to be tried. */
export class NewGroup {
  private made: GroupChat | undefined
  /** No answer came when it was to be made: there may be one all the same, and the back end can tell until then. */
  private doubtfulUntil = 0
  private stopWaiting = () => {}
  /** Of the one who makes it: the session may have ended when there is an answer. */
  private readonly agora = locator.find(AgoraLogic)
  /**
   * One after the other, of all groups: whoever gives up leaves only once it is known who has come, and a new attempt
   * doesn't get the group that the last one is about to leave.
   */
  private static work: Promise<unknown> = Promise.resolve()

  /** Undefined when that fails; the user has been told why, and may try again. */
  startWith(people: readonly Invitee[]): Promise<GroupChat | undefined> {
    this.stopWaiting()
    LoadingUtil.show()
    return this.inTurn(() => this.start(people))
  }

  /** The user has given up. Nobody wants an empty group; one that somebody is in stays. */
  abandon(): void {
    this.stopWaiting()
    void this.inTurn(async () => {
      if (this.isDoubtful) await this.make()
      const isOver = this.made ? await this.leaveIfEmpty(this.made) : !this.isDoubtful
      if (!isOver) this.stopWaiting = onNetworkBack(() => this.abandon())
    })
  }

  private inTurn<T>(act: () => Promise<T>): Promise<T> {
    const done = NewGroup.work.then(act)
    NewGroup.work = done.catch(() => {})
    return done
  }

  private get isDoubtful(): boolean {
    return Date.now() < this.doubtfulUntil && locator.maybeFind(AgoraLogic) === this.agora
  }

  private async start(people: readonly Invitee[]): Promise<GroupChat | undefined> {
    const making = this.made ? undefined : await this.make()
    if (!this.made) return failed(making!)
    const reply = await invite(this.made.groupId!, people)
    const group = reply.status === 200 && (await fetchNewGroup(this.made.imGroupId))
    if (!group) return failed(reply)
    this.made = undefined
    succeeded(S.current.groupCreatedSuccessfully)
    return group
  }

  private async make(): Promise<ApiReply> {
    const until = this.isDoubtful ? this.doubtfulUntil : Date.now() + memoryOfRequests
    const created = await ask(createGroup, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
    this.doubtfulUntil = isAnswered(created) ? 0 : until
    if (created.answer) {
      const { cooperation_group_id: groupId, third_chat_group_id: imGroupId } = created.answer
      const group = this.agora.groupOf(imGroupId)
      runInAction(() => {
        group.groupId = groupId
      })
      this.made = group
    }
    return created
  }

  /** False when the back end was out of reach. */
  private async leaveIfEmpty(group: GroupChat): Promise<boolean> {
    const members = await loadMembers(group)
    if (members.answer && group.people.some(({ id }) => id !== currentUserId())) return true
    // Who is refused has left already, though nobody told them.
    const isLeft = isAnswered(members.answer ? await leaveGroup(group) : members)
    if (isLeft) this.made = undefined
    return isLeft
  }
}

/** False when that fails; the user has been told why. */
export async function addPeopleTo(group: GroupChat, people: readonly Invitee[]): Promise<boolean> {
  LoadingUtil.show()
  const reply = await invite(await groupIdOf(group), people)
  const isDone = reply.status === 200
  if (isDone) {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.imGroupId }))
    succeeded(S.current.addedToGroupSuccessfully)
  } else failed(reply)
  return isDone
}

function invite(groupId: GroupId, people: readonly Invitee[]) {
  const role = GroupManageUtils.getDefaultRole(storedRoles.getRoleInfoData())
  return ask(addMembers, {
    group_id: groupId,
    user_infos: people.map(({ registration_credential = '', auth_type = '' }) => ({
      registration_credential,
      auth_type,
      role_id: role?.role_id ?? '',
    })),
  })
}

function succeeded(text: string): void {
  LoadingUtil.dismiss()
  showSuccessToast(text, { snackPosition: 'top' })
}

function failed(reply: ApiReply): undefined {
  LoadingUtil.dismiss()
  showFailToast(failureText(reply))
}
