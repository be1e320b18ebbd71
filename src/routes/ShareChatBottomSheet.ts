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
   * Lets the user share a message to groups, with a note, or to other apps. `showShare` is true for a card that was
   * created for sharing, and false for forwarding a message from a conversation.
   */
  async show(message: GroupChatMessageModel, { showShare = true } = {}): Promise<void> {
    const { ShareController } = await import('../groups/sharing/ShareController')
    // Ignores the second tap of a double tap.
    if (shareSheet.isOpen) return
    await shareSheet.open({ controller: new ShareController(message, showShare) })
  },
}
