import { ask } from '../../core/api/ask'
import { showFailToast } from '../../core/feedback/toastUtil'
import { shareGroupLink } from '../../im/shareGroupLink'
import { S } from '../../l10n/S'
import { getGroupInfo } from '../../model/group/groupCalls'
import type { ImGroupId } from '../../model/group/ids'

/** The link by which others join a group. */
export class GroupInvitation {
  private shareCode = ''

  constructor(private readonly imGroupId: ImGroupId) {}

  /** Do it before the user wants to share: the browser allows that only right after a tap. */
  async load(): Promise<void> {
    if (this.shareCode) return
    const { answer } = await ask(getGroupInfo, { third_chat_group_id: this.imGroupId })
    this.shareCode = answer?.data?.share_code || ''
  }

  async shareWithAnotherApp(): Promise<void> {
    await this.load()
    if (this.shareCode) await shareGroupLink(this.shareCode)
    else showFailToast(S.current.shareFailed)
  }
}
