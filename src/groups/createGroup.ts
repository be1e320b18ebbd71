import { runInAction } from 'mobx'
import type { ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isAnswered } from '../core/api/isAnswered'
import { isDone } from '../core/api/isDone'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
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
  /** The session may end while the group is made. */
  private readonly agora = locator.find(AgoraLogic)
  /** Until an answer comes, the group may have been made all the same: by this name the back end tells of it. */
  private requestName = crypto.randomUUID()
  /** One after the other: whoever gives up leaves only once it is known who has come. */
  private work: Promise<unknown> = Promise.resolve()
  /** Of the last attempt. Giving up ends it. */
  private turn = 0

  /** Undefined when that fails; the user has been told why, and may try again. */
  startWith(people: readonly Invitee[]): Promise<GroupChat | undefined> {
    const turn = ++this.turn
    return LoadingUtil.during(this.inTurn(() => this.start(people, turn)))
  }

  /** The user has given up. Nobody wants an empty group; one that somebody is in, or may be, stays. */
  abandon(): void {
    this.turn++
    void this.inTurn(() => this.leaveIfEmpty())
  }

  private inTurn<T>(act: () => Promise<T>): Promise<T> {
    const done = this.work.then(act)
    this.work = done.catch(() => {})
    return done
  }

  private async start(people: readonly Invitee[], turn: number): Promise<GroupChat | undefined> {
    const making = this.made ? undefined : await this.make()
    // Nobody is invited into a group that the user has given up.
    if (turn !== this.turn) return undefined
    if (!this.made) return failed(making!)
    const reply = await invite(this.made.groupId!, people)
    if (!isDone(reply)) return failed(reply)
    const group = await fetchNewGroup(this.made.imGroupId)
    if (!group) return void showFailToast(S.current.systemBusyPleaseTryAgain)
    this.made = undefined
    succeeded(S.current.groupCreatedSuccessfully)
    return group
  }

  private async make(): Promise<ApiReply> {
    const call = { ...createGroup, requestName: this.requestName }
    const created = await ask(call, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
    if (isAnswered(created)) this.requestName = crypto.randomUUID()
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

  private async leaveIfEmpty(): Promise<void> {
    const group = this.made
    if (!group) return
    const members = await loadMembers(group)
    const isAlone = members.answer && group.people.every(({ id }) => id === currentUserId())
    // Who is refused has left already.
    if (isAlone || (!members.answer && isAnswered(members))) this.made = undefined
    if (isAlone) await leaveGroup(group)
  }
}

/** False when that fails; the user has been told why. */
export async function addPeopleTo(group: GroupChat, people: readonly Invitee[]): Promise<boolean> {
  const inviting = groupIdOf(group).then((groupId) => invite(groupId, people))
  const reply = await LoadingUtil.during(inviting)
  const areAdded = isDone(reply)
  if (areAdded) {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.imGroupId }))
    succeeded(S.current.addedToGroupSuccessfully)
  } else failed(reply)
  return areAdded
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
  showSuccessToast(text, { snackPosition: 'top' })
}

function failed(reply: ApiReply): undefined {
  showFailToast(failureText(reply))
}
