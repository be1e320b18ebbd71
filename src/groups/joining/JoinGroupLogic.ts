import { makeObservable, observable, runInAction } from 'mobx'
import type { ApiResponse } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { type GroupInfoModel, joinFanGroup, joinGroupByShareCode } from '../../model/group/memberCalls'
import { GameLauncher } from '../../routes/GameLauncher'
import type { InvitationCode } from '../openInvitation'

/** After that the user may try again, or leave it. */
const joinTimeout = 5000

/** The user has been invited into a group, and decides. The dialog closes with the group that was joined. */
export class JoinGroupLogic {
  isJoining = false

  constructor(
    private readonly invitation: InvitationCode,
    readonly group: GroupInfoModel,
  ) {
    makeObservable(this, { isJoining: observable })
  }

  async join(): Promise<void> {
    const dialog = navigator.top!
    this.setJoining(true)
    const timer = setTimeout(() => this.setJoining(false), joinTimeout)
    const { refusal, ...joined } = await this.sendJoinRequest()
    clearTimeout(timer)
    this.setJoining(false)
    // Whoever has left the dialog meanwhile is elsewhere now.
    if (!navigator.stack.includes(dialog)) return
    if (refusal) showFailToast(refusal)
    if (!refusal) navigator.remove(dialog, { ...this.group, ...joined })
    // A game may have begun without the user; the invitation leads nowhere then.
    else if (this.invitation.kind === 'gameShare') navigator.remove(dialog)
  }

  private setJoining(isJoining: boolean): void {
    runInAction(() => {
      this.isJoining = isJoining
    })
  }

  private async sendJoinRequest(): Promise<GroupInfoModel & { refusal?: string }> {
    const { kind, code } = this.invitation
    if (kind === 'gameShare') return this.joinGame(code)
    const reply =
      kind === 'ordinaryShare'
        ? await ask(joinGroupByShareCode, { group_share_code: code })
        : await ask(joinFanGroup, { auth_code: code })
    return isSuccessful(reply) ? { ...reply.data?.data } : refusalFromReply(reply)
  }

  private async joinGame(code: string): Promise<GroupInfoModel & { refusal?: string }> {
    const reply = await GameLauncher.requestJoin({ group_share_code: code })
    if (!isSuccessful(reply)) return refusalFromReply(reply)
    const parent = this.group.parent_third_chat_group_id ?? reply.data?.data?.parent_agora_group_id
    return { parent_third_chat_group_id: parent }
  }
}

const refusalFromReply = (reply: ApiResponse) => ({ refusal: errorMessageFor(reply) })
