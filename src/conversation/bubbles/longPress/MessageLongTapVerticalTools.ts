import { page } from '../../../core/navigator/page'
import type { EmojiKey } from '../../reactions/EmojiHelper'
import { AnimatedScaleOverlay } from './AnimatedScaleOverlay'
import { blurPage } from './blurPage'

export type MessageItemVerticalType = 'quote' | 'copy' | 'recall' | 'forward' | 'translation' | 'report'

export interface LongPressMenu {
  isMe: boolean
  /** In the order in which they are listed. */
  items: readonly MessageItemVerticalType[]
  /** Runs when the overlay is gone, as do all of these; `onDismiss` comes first, whatever was tapped. */
  onDismiss(): void
  onItemTap(item: MessageItemVerticalType): void
  /** Absent, no faces are offered. */
  onEmoSelect?: ((face: EmojiKey) => void) | undefined
  /** The place of the user's present reaction in `emojiKeys`. */
  currentSelectEmoIndex?: number | undefined
}

const overlay = page<{ pressed: HTMLElement; menu: LongPressMenu }, () => void>(
  '/AnimatedScaleOverlay',
  () => AnimatedScaleOverlay,
  { kind: 'dialog', isAnimated: false },
)

/** How long the message takes back to its place. */
const closeDuration = 200

export const MessageLongTapVerticalTools = {
  /** Lifts the pressed element and offers what can be done with it. */
  async showCustomOverlay(pressed: HTMLElement, menu: LongPressMenu): Promise<void> {
    const sharpen = blurPage(pressed)
    const choice = await overlay.open({ pressed, menu })
    sharpen(closeDuration)
    await new Promise((resolve) => setTimeout(resolve, closeDuration))
    menu.onDismiss()
    choice?.()
  },

  /** The message is gone. */
  hideCustomOverlay(): void {
    overlay.close()
  },
}
