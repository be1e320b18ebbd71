import { page } from '../core/navigator/page'
import type { ShareController } from '../groups/sharing/ShareController'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'

const shareSheet = page<{ controller: ShareController }>(
  '/ShareChatBottomSheet',
  async () => (await import('../groups/sharing/ShareSheet')).ShareSheet,
  { kind: 'sheet' },
)

export const ShareChatBottomSheet = {
  /**
   * Lets the user hand a message on: to groups, with words of their own, or to other apps. With `showShare` it is a
   * card that was made for it, otherwise a message that stands in a conversation already.
   */
  async show(message: GroupChatMessageModel, { showShare = true } = {}): Promise<void> {
    const { ShareController } = await import('../groups/sharing/ShareController')
    // A quick finger has tapped twice.
    if (shareSheet.isOpen) return
    await shareSheet.open({ controller: new ShareController(message, showShare) })
  },
}
