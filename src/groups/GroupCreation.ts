import { runInAction } from 'mobx'
import type { ApiResponse } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { isSuccessful } from '../core/api/isSuccessful'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { fetchGroupId, loadMembers } from '../im/loadGroup'
import { errorMessageFor } from '../l10n/errorMessageFor'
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
export class GroupCreation {
  private createdGroup: GroupChat | undefined
  /** The session may end while the group is made. */
  private readonly agora = locator.find(AgoraLogic)
  /** Until an answer comes, the group may have been made all the same: by this name the back end tells of it. */
  private idempotencyKey = crypto.randomUUID()
  /** One after the other: whoever gives up leaves only once it is known who has come. */
  private pendingWork: Promise<unknown> = Promise.resolve()
  /** Of the last attempt. Giving up ends it. */
  private latestAttempt = 0

  /** Undefined when that fails; the user has been told why, and may try again. */
  createWithMembers(people: readonly Invitee[]): Promise<GroupChat | undefined> {
    const turn = ++this.latestAttempt
    return LoadingUtil.showWhile(this.runInOrder(() => this.createAndInvite(people, turn)))
  }

  /** The user has given up. Nobody wants an empty group; one that somebody is in, or may be, stays. */
  abandon(): void {
    this.latestAttempt++
    void this.runInOrder(() => this.leaveIfEmpty())
  }

  private runInOrder<T>(act: () => Promise<T>): Promise<T> {
    const done = this.pendingWork.then(act)
    this.pendingWork = done.catch(() => {})
    return done
  }

  private async createAndInvite(people: readonly Invitee[], turn: number): Promise<GroupChat | undefined> {
    const making = this.createdGroup ? undefined : await this.createEmptyGroup()
    // Nobody is invited into a group that the user has given up.
    if (turn !== this.latestAttempt) return undefined
    if (!this.createdGroup) return showFailure(making!)
    const reply = await inviteMembers(this.createdGroup.groupId!, people)
    if (!isSuccessful(reply)) return showFailure(reply)
    const group = await fetchNewGroup(this.createdGroup.imGroupId)
    if (!group) return void showFailToast(S.current.systemBusyPleaseTryAgain)
    this.createdGroup = undefined
    showSuccessAtTop(S.current.groupCreatedSuccessfully)
    return group
  }

  private async createEmptyGroup(): Promise<ApiResponse> {
    const call = { ...createGroup, idempotencyKey: this.idempotencyKey }
    const created = await ask(call, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
    if (isFinalResponse(created)) this.idempotencyKey = crypto.randomUUID()
    if (created.data) {
      const { cooperation_group_id: groupId, third_chat_group_id: imGroupId } = created.data
      const group = this.agora.getGroup(imGroupId)
      runInAction(() => {
        group.groupId = groupId
      })
      this.createdGroup = group
    }
    return created
  }

  private async leaveIfEmpty(): Promise<void> {
    const group = this.createdGroup
    if (!group) return
    const members = await loadMembers(group)
    const isAlone = members.data && group.humanMembers.every(({ id }) => id === currentUserId())
    // Who is refused has left already.
    if (isAlone || (!members.data && isFinalResponse(members))) this.createdGroup = undefined
    if (isAlone) await leaveGroup(group)
  }
}

/** False when that fails; the user has been told why. */
export async function addMembersToGroup(group: GroupChat, people: readonly Invitee[]): Promise<boolean> {
  const inviting = fetchGroupId(group).then((groupId) => inviteMembers(groupId, people))
  const reply = await LoadingUtil.showWhile(inviting)
  const areAdded = isSuccessful(reply)
  if (areAdded) {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.imGroupId }))
    showSuccessAtTop(S.current.addedToGroupSuccessfully)
  } else showFailure(reply)
  return areAdded
}

function inviteMembers(groupId: GroupId, people: readonly Invitee[]) {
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

function showSuccessAtTop(text: string): void {
  showSuccessToast(text, { snackPosition: 'top' })
}

function showFailure(reply: ApiResponse): undefined {
  showFailToast(errorMessageFor(reply))
}
