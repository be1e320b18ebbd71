/*
 * Loads what the group settings show and carries out the changes made there. Loading runs four
 * requests side by side and puts the results into the shared `GroupChat`, which the pages observe.
 * Renaming and removing go through `requestForGroup`, which looks up the group's id, sends the
 * request with visible feedback and resolves to a boolean. The local group is then updated if that
 * boolean is true. Muting and pinning go to `AgoraLogic` instead, under the group's `imGroupId`.
 */
import { computed, makeObservable, observable, runInAction } from 'mobx'
import type { ApiResponse } from '../../core/ApiProvider'
import { ask, type EndpointResponse } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { fetchGroupId, loadMembers } from '../../im/loadMembers'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GroupChat } from '../../model/group/GroupChat'
import { getGroupInfo } from '../../model/group/groupEndpoints'
import type { GroupId } from '../../model/group/ids'
import { removeGroupMembers } from '../../model/group/memberEndpoints'
import { getGroupFiles, renameGroup, updateOwnGroupAlias } from '../../model/group/settingEndpoints'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { availableRoles } from '../availableRoles'
import { GroupManageUtils } from '../GroupManageUtils'
import { requestToLeaveGroup } from '../requestToLeaveGroup'
import { showLoadingAndErrors } from '../showLoadingAndErrors'

/**
 * State and actions of the group settings. Data that other screens show as well is in `GroupChat`. If an action fails,
 * it shows an error and changes nothing.
 */
export class GroupChatSetLogic {
  /**
   * False again during each reload, so `hasMissingData` reports gaps only once an attempt has
   * ended.
   */
  private hasLoaded = false
  private readonly roleList = availableRoles.getRoleInfoData()
  private readonly agora = locator.find(AgoraLogic)

  constructor(readonly group: GroupChat) {
    // The type argument lets MobX annotate a private field, which TypeScript would reject
    // otherwise. Getters that aren't listed are recomputed on each read, but observers still track
    // the observables they use.
    makeObservable<this, 'hasLoaded'>(this, {
      hasLoaded: observable,
      canCurrentUserEditRole: computed,
    })
  }

  /** `isAutoRetry` hides errors, because the user has already seen one. */
  async load({ isAutoRetry = false } = {}): Promise<void> {
    const { group } = this
    // A response without data counts as failed. Members and group info report errors this way,
    // while a missing persona or file list shows up through `hasMissingData`.
    const showErrorIfFailed = (response: EndpointResponse<unknown>) => {
      if (!response.data && !isAutoRetry) showFailToast(errorMessageFor(response))
    }
    this.setLoaded(false)
    await Promise.all([
      loadMembers(group).then(showErrorIfFailed),
      this.agora.getZorviGroupPersona(group.imGroupId),
      this.loadGroupInfo().then(showErrorIfFailed),
      this.getGroupFiles(),
    ])
    this.setLoaded(true)
  }

  /** True if some data failed to load and isn't known from an earlier visit. */
  get hasMissingData(): boolean {
    const { isZorviGroup, members, zorviPersona, files } = this.group
    // The user's own chat with the assistant is complete without members. An empty `files` array
    // is truthy, so a group without files counts as loaded too.
    const hasMembers = isZorviGroup || members.length > 0
    const isComplete = zorviPersona && files && hasMembers
    return this.hasLoaded && !isComplete
  }

  async getGroupFiles(): Promise<void> {
    const { group } = this
    const { data } = await ask(getGroupFiles, { group_id: await fetchGroupId(group) })
    // A failed request keeps the earlier list. If there was none, `files` stays unset, which
    // `hasMissingData` detects.
    runInAction(() => {
      group.files = data?.files ?? group.files
    })
  }

  /** The user's own name in the group. */
  get myAlias(): string {
    // `||` also skips an empty alias, so the user name takes over. Until the current member is
    // known, the result is empty.
    const { usernick, username } = this.group.currentMember ?? {}
    return usernick || username || ''
  }

  /** True if the user owns the group. */
  get canCurrentUserEditRole(): boolean {
    return this.isMemberGroupOwner(this.group.currentMember)
  }

  isMemberGroupOwner(member: GroupUserBean | undefined): boolean {
    return GroupManageUtils.isGroupOwner(this.roleList, member?.role_id)
  }

  /** True if the user may remove the member from the group. */
  canEditMemberRole(member: GroupUserBean): boolean {
    // Owners are excluded, so the owner can't remove themselves.
    return this.canCurrentUserEditRole && !this.isMemberGroupOwner(member)
  }

  async renameGroup(name: string): Promise<boolean> {
    const { group } = this
    // Remembered to detect a change during the request. If the name was 'A' and has become 'B'
    // meanwhile, a successful rename to 'C' leaves 'B' in place.
    const previousName = group.name
    const isDone = await this.requestForGroup((group_id) => ask(renameGroup, { group_id, new_name: name }))
    runInAction(() => {
      // Keeps a name that arrived during the request, because another member may have renamed the group since.
      if (isDone && group.name === previousName) group.name = name.trim()
    })
    return isDone
  }

  async renameGroupNickName(alias: string): Promise<boolean> {
    const fields = { group_nickname: alias, user_id: currentUserId() }
    const isDone = await this.requestForGroup((group_id) => ask(updateOwnGroupAlias, { ...fields, group_id }))
    // Read after the request, so that the copy below builds on the latest member data.
    const { currentMember } = this.group
    if (isDone && currentMember) {
      runInAction(() => {
        // Replaces the object with a changed copy, so `myAlias` is right before the members have
        // been reloaded.
        this.group.currentMember = { ...currentMember, usernick: alias.trim() }
      })
      // Brings the new alias into the member list. It isn't awaited, so the edit page can close at
      // once.
      void loadMembers(this.group)
    }
    return isDone
  }

  async toggleMute(): Promise<void> {
    const { imGroupId, isMuted } = this.group
    // '1' mutes the group.
    await this.agora.setGroupMessageNotification(imGroupId, isMuted ? '0' : '1')
  }

  async togglePin(): Promise<void> {
    // Passes no target state, unlike `toggleMute`, which sends the opposite of the current one.
    await this.agora.setPinConversation(this.group.imGroupId)
  }

  async exitGroup(): Promise<void> {
    // While the request runs, `requestToLeaveGroup` marks the group as being left. Its pages close
    // only if the request succeeds.
    if (await showLoadingAndErrors(requestToLeaveGroup(this.group))) this.group.closePages()
  }

  async removeMember({ id, role_id = '', registration_credential = '', auth_type }: GroupUserBean) {
    // The request names the member by role and credential, not by `id`. Any `auth_type` other than
    // 'phone', even a missing one, is sent as 'email'.
    const info = { role_id, registration_credential, auth_type: auth_type === 'phone' ? 'phone' : 'email' }
    const isDone = await this.requestForGroup((group_id) =>
      ask(removeGroupMembers, { group_id, user_infos: [info] }),
    )
    if (!isDone) return
    runInAction(() => {
      // Drops the member locally, so the lists that show the group shrink without a reload.
      this.group.members = this.group.members.filter((member) => member.id !== id)
    })
  }

  async loadGroupInfo(): Promise<EndpointResponse<unknown>> {
    const { group } = this
    const response = await ask(getGroupInfo, { third_chat_group_id: group.imGroupId })
    const { data } = response
    runInAction(() => {
      // A reply without settings keeps the earlier ones or falls back to an empty object. A failed
      // request leaves `settings` untouched.
      if (data) group.settings = data.data ?? group.settings ?? {}
    })
    return response
  }

  private setLoaded(hasLoaded: boolean): void {
    runInAction(() => {
      this.hasLoaded = hasLoaded
    })
  }

  private requestForGroup(sendRequest: (groupId: GroupId) => Promise<ApiResponse>): Promise<boolean> {
    // The id lookup is part of the promise, so the feedback covers it as well as the request
    // itself.
    return showLoadingAndErrors(fetchGroupId(this.group).then(sendRequest))
  }
}
