import { ask } from '../core/api/ask'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { failureText } from '../l10n/failureText'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupId, ImGroupId } from '../model/group/ids'
import { addMembers, createGroup, quitGroup } from '../model/group/memberCalls'
import type { SearchUserBean } from '../model/person/SearchUserBean'
import { GroupManageUtils } from './GroupManageUtils'

/** How the back end finds an account. */
export type Invitee = Pick<SearchUserBean, 'registration_credential' | 'auth_type'>

/** Makes a group with these people. Undefined when that fails; the user has been told why. */
export async function createGroupWith(people: readonly Invitee[]): Promise<GroupChat | undefined> {
  LoadingUtil.show()
  const reply = await ask(createGroup, { source: 2, is_pre_existing_artifact: false, cardinality: 1 })
  if (!reply.answer) {
    LoadingUtil.dismiss()
    showFailToast(failureText(reply))
    return undefined
  }
  const { cooperation_group_id: groupId, third_chat_group_id: imGroupId } = reply.answer
  const group = await bringInto(groupId, imGroupId, people)
  if (group) succeeded(S.current.groupCreatedSuccessfully)
  // Nobody wants the empty group that is left; whoever tries again gets a new one.
  else void ask(quitGroup, { group_id: groupId })
  return group
}

/** False when that fails; the user has been told why. */
export async function addPeopleTo(
  groupId: GroupId,
  imGroupId: ImGroupId,
  people: readonly Invitee[],
): Promise<boolean> {
  LoadingUtil.show()
  const group = await bringInto(groupId, imGroupId, people)
  if (group) succeeded(S.current.addedToGroupSuccessfully)
  return group !== undefined
}

async function bringInto(
  groupId: GroupId,
  imGroupId: ImGroupId,
  people: readonly Invitee[],
): Promise<GroupChat | undefined> {
  const role = GroupManageUtils.getDefaultRole(locator.find(StorageService).getRoleInfoData())
  const reply = await ask(addMembers, {
    group_id: groupId,
    user_infos: people.map(({ registration_credential, auth_type }) => ({
      registration_credential: registration_credential ?? '',
      auth_type: auth_type ?? '',
      role_id: role?.role_id ?? '',
    })),
  })
  if (reply.status === 200) await fetchNewGroup(imGroupId)
  LoadingUtil.dismiss()
  if (reply.status === 200) return locator.find(AgoraLogic).groupOf(imGroupId)
  showFailToast(failureText(reply))
  return undefined
}

const succeeded = (text: string) => showSuccessToast(text, { snackPosition: 'top' })
