import { ask } from '../../core/api/ask'
import { showFailToast } from '../../core/feedback/toastUtil'
import { copyAndShareGroupLink } from '../../im/copyAndShareGroupLink'
import { S } from '../../l10n/S'
import { getGroupInfo } from '../../model/group/groupEndpoints'
import type { ImGroupId } from '../../model/group/ids'

/** The invite link of a group. */
export class GroupInviteLink {
  private shareCode = ''

  constructor(private readonly imGroupId: ImGroupId) {}

  /** Call this before the user taps "share", because browsers allow sharing only right after a tap. */
  async load(): Promise<void> {
    if (this.shareCode) return
    const { data } = await ask(getGroupInfo, { third_chat_group_id: this.imGroupId })
    this.shareCode = data?.data?.share_code || ''
  }

  async share(): Promise<void> {
    await this.load()
    if (this.shareCode) await copyAndShareGroupLink(this.shareCode)
    else showFailToast(S.current.shareFailed)
  }
}
