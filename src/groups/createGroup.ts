import { runInAction } from 'mobx'
import type { ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { groupIdOf } from '../im/loadGroup'
import { failureText } from '../l10n/failureText'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupId } from '../model/group/ids'
import { addMembers, createGroup, quitGroup } from '../model/group/memberCalls'
import type { SearchUserBean } from '../model/person/SearchUserBean'
import { GroupManageUtils } from './GroupManageUtils'
import { storedRoles } from './storedRoles'

/** How the back end finds an account. */
export type Invitee = Pick<SearchUserBean, 'registration_credential' | 'auth_type'>

/** Makes a group with these people. Undefined when that fails; the user has been told why. */
export async function createGroupWith(people: readonly Invitee[]): Promise<GroupChat | undefined> {
  LoadingUtil.show()
  const created = await ask(createGroup, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
  if (!created.answer) return failed(created)
  const { cooperation_group_id: groupId, third_chat_group_id: imGroupId } = created.answer
  const reply = await invite(groupId, people)
  if (reply.status !== 200) {
    // Nobody wants the empty group that is left; whoever tries again gets a new one.
    void ask(quitGroup, { group_id: groupId })
    return failed(reply)
  }
  const group = await fetchNewGroup(imGroupId)
  if (!group) return failed(created)
  runInAction(() => {
    group.groupId = groupId
  })
  succeeded(S.current.groupCreatedSuccessfully)
  return group
}

/** False when that fails; the user has been told why. */
export async function addPeopleTo(group: GroupChat, people: readonly Invitee[]): Promise<boolean> {
  LoadingUtil.show()
  const reply = await invite(await groupIdOf(group), people)
  const isDone = reply.status === 200
  if (isDone) {
    eventBus.fire(new GroupInfoEvent({ refreshMembers: true }))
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
