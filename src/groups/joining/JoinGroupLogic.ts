import { makeObservable, observable, runInAction } from 'mobx'
import type { ApiResponse } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { type GroupInfoModel, joinFanGroup, joinGroupByShareCode } from '../../model/group/memberEndpoints'
import { GameLauncher } from '../../routes/GameLauncher'
import type { GroupInvitation } from '../openInvitedGroup'

/** In ms. After that, the user can retry or close the dialog, even if the request is still pending. */
const joinTimeout = 5000

/** Joins the group that the user was invited to. The dialog then closes with that group as its result. */
export class JoinGroupLogic {
  isJoining = false

  constructor(
    private readonly invitation: GroupInvitation,
    readonly group: GroupInfoModel,
  ) {
    makeObservable(this, { isJoining: observable })
  }

  async join(): Promise<void> {
    const dialog = navigator.top!
    this.setJoining(true)
    const timer = setTimeout(() => this.setJoining(false), joinTimeout)
    const { errorMessage, ...joined } = await this.sendJoinRequest()
    clearTimeout(timer)
    this.setJoining(false)
    // The user has closed the dialog meanwhile.
    if (!navigator.stack.includes(dialog)) return
    if (!errorMessage) return navigator.remove(dialog, { ...this.group, ...joined })
    showFailToast(errorMessage)
    // The game may have started without the user, so there is no point in retrying.
    if (this.invitation.kind === 'gameShare') navigator.remove(dialog)
  }

  private setJoining(isJoining: boolean): void {
    runInAction(() => {
      this.isJoining = isJoining
    })
  }

  private async sendJoinRequest(): Promise<GroupInfoModel & { errorMessage?: string }> {
    const { kind, code } = this.invitation
    if (kind === 'gameShare') return this.joinGame(code)
    const response =
      kind === 'ordinaryShare'
        ? await ask(joinGroupByShareCode, { group_share_code: code })
        : await ask(joinFanGroup, { auth_code: code })
    return isSuccessful(response) ? { ...response.data?.data } : errorFromResponse(response)
  }

  private async joinGame(code: string): Promise<GroupInfoModel & { errorMessage?: string }> {
    const response = await GameLauncher.requestJoin({ group_share_code: code })
    if (!isSuccessful(response)) return errorFromResponse(response)
    const parent = this.group.parent_third_chat_group_id ?? response.data?.data?.parent_agora_group_id
    return { parent_third_chat_group_id: parent }
  }
}

const errorFromResponse = (response: ApiResponse) => ({ errorMessage: errorMessageFor(response) })
