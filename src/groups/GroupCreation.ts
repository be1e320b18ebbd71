import { runInAction } from 'mobx'
import type { ApiResponse } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isRetryable } from '../core/api/isRetryable'
import { isSuccessful } from '../core/api/isSuccessful'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchJoinedGroup } from '../im/fetchJoinedGroup'
import { fetchGroupId, loadMembers } from '../im/loadMembers'
import { errorMessageFor } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupId } from '../model/group/ids'
import { addGroupMembers, createGroup } from '../model/group/memberEndpoints'
import type { SearchUserBean } from '../model/person/SearchUserBean'
import { availableRoles } from './availableRoles'
import { GroupManageUtils } from './GroupManageUtils'
import { requestToLeaveGroup } from './requestToLeaveGroup'

/** Identifies an account to the back end. */
export type Invitee = Pick<SearchUserBean, 'registration_credential' | 'auth_type'>

/** Creates a group and invites its first members. If inviting fails, a retry reuses the group. */
export class GroupCreation {
  private createdGroup: GroupChat | undefined
  /** Kept here, because the user may sign out while the group is being created. */
  private readonly agora = locator.find(AgoraLogic)
  /** Reused until a final response arrives, because the group may exist although the response got lost. */
  private idempotencyKey = crypto.randomUUID()
  /** Queue, so that `abandon` waits for pending invitations before it decides whether to leave the group. */
  private pendingWork: Promise<unknown> = Promise.resolve()
  /** Number of the latest attempt. `abandon` increases it to cancel the attempt. */
  private latestAttempt = 0

  /**
   * Creates the group and invites these users. If that fails, shows an error and resolves to undefined. Can be called
   * again to retry.
   */
  createWithMembers(invitees: readonly Invitee[]): Promise<GroupChat | undefined> {
    const attempt = ++this.latestAttempt
    return LoadingUtil.showWhile(this.runInOrder(() => this.createAndInvite(invitees, attempt)))
  }

  /** Call this when the user gives up. Leaves the group, unless somebody else has joined or may have. */
  abandon(): void {
    this.latestAttempt++
    void this.runInOrder(() => this.leaveIfEmpty())
  }

  private runInOrder<T>(act: () => Promise<T>): Promise<T> {
    const result = this.pendingWork.then(act)
    this.pendingWork = result.catch(() => {})
    return result
  }

  private async createAndInvite(
    invitees: readonly Invitee[],
    attempt: number,
  ): Promise<GroupChat | undefined> {
    const creationResponse = this.createdGroup ? undefined : await this.createEmptyGroup()
    // The user has given up meanwhile.
    if (attempt !== this.latestAttempt) return undefined
    if (!this.createdGroup) return showFailure(creationResponse!)
    const response = await inviteMembers(this.createdGroup.groupId!, invitees)
    if (!isSuccessful(response)) return showFailure(response)
    const group = await fetchJoinedGroup(this.createdGroup.imGroupId)
    if (!group) return void showFailToast(S.current.systemBusyPleaseTryAgain)
    this.createdGroup = undefined
    showSuccessAtTop(S.current.groupCreatedSuccessfully)
    return group
  }

  private async createEmptyGroup(): Promise<ApiResponse> {
    const endpoint = { ...createGroup, idempotencyKey: this.idempotencyKey }
    const response = await ask(endpoint, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
    if (!isRetryable(response)) this.idempotencyKey = crypto.randomUUID()
    if (response.data) {
      const { cooperation_group_id: groupId, third_chat_group_id: imGroupId } = response.data
      const group = this.agora.getGroup(imGroupId)
      runInAction(() => {
        group.groupId = groupId
      })
      this.createdGroup = group
    }
    return response
  }

  private async leaveIfEmpty(): Promise<void> {
    const group = this.createdGroup
    if (!group) return
    const members = await loadMembers(group)
    const isAlone = members.data && group.humanMembers.every(({ id }) => id === currentUserId())
    // The back end refuses to list the members of a group that the user has left.
    const hasAlreadyLeft = !members.data && !isRetryable(members)
    if (isAlone || hasAlreadyLeft) this.createdGroup = undefined
    if (isAlone) await requestToLeaveGroup(group)
  }
}

/** Invites these users to the group. If that fails, shows an error and resolves to false. */
export async function addMembersToGroup(group: GroupChat, invitees: readonly Invitee[]): Promise<boolean> {
  const invitation = fetchGroupId(group).then((groupId) => inviteMembers(groupId, invitees))
  const response = await LoadingUtil.showWhile(invitation)
  const isSuccess = isSuccessful(response)
  if (isSuccess) {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true, conversationId: group.imGroupId }))
    showSuccessAtTop(S.current.addedToGroupSuccessfully)
  } else showFailure(response)
  return isSuccess
}

function inviteMembers(groupId: GroupId, invitees: readonly Invitee[]) {
  const role = GroupManageUtils.getDefaultRole(availableRoles.getRoleInfoData())
  return ask(addGroupMembers, {
    group_id: groupId,
    user_infos: invitees.map(({ registration_credential = '', auth_type = '' }) => ({
      registration_credential,
      auth_type,
      role_id: role?.role_id ?? '',
    })),
  })
}

function showSuccessAtTop(text: string): void {
  showSuccessToast(text, { snackPosition: 'top' })
}

function showFailure(response: ApiResponse): undefined {
  showFailToast(errorMessageFor(response))
}
