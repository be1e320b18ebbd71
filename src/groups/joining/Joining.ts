import { makeObservable, observable, runInAction } from 'mobx'
import type { ApiReply } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isDone } from '../../core/api/isDone'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { failureText } from '../../l10n/failureText'
import { type GroupInfoModel, joinFanGroup, joinGroupByShareCode } from '../../model/group/memberCalls'
import { GameDoor } from '../../routes/GameDoor'
import type { Invitation } from '../followInvitation'

/** After that the user may try again, or leave it. */
const patience = 5000

/** The user has been invited into a group, and decides. The dialog closes with the group that was joined. */
export class Joining {
  isJoining = false

  constructor(
    private readonly invitation: Invitation,
    readonly group: GroupInfoModel,
  ) {
    makeObservable(this, { isJoining: observable })
  }

  async join(): Promise<void> {
    const dialog = navigator.top!
    this.setJoining(true)
    const timer = setTimeout(() => this.setJoining(false), patience)
    const { refusal, ...joined } = await this.ask()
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

  private async ask(): Promise<GroupInfoModel & { refusal?: string }> {
    const { kind, code } = this.invitation
    if (kind === 'gameShare') return this.askForGame(code)
    const reply =
      kind === 'ordinaryShare'
        ? await ask(joinGroupByShareCode, { group_share_code: code })
        : await ask(joinFanGroup, { auth_code: code })
    return isDone(reply) ? { ...reply.answer?.data } : refused(reply)
  }

  private async askForGame(code: string): Promise<GroupInfoModel & { refusal?: string }> {
    const reply = await GameDoor.takePlace({ group_share_code: code })
    if (!isDone(reply)) return refused(reply)
    const parent = this.group.parent_third_chat_group_id ?? reply.answer?.data?.parent_agora_group_id
    return { parent_third_chat_group_id: parent }
  }
}

const refused = (reply: ApiReply) => ({ refusal: failureText(reply) })
