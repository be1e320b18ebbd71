import { page } from '../../../core/navigator/page'
import type { ReactionKey } from '../../reactions/EmojiHelper'
import { AnimatedScaleOverlay } from './AnimatedScaleOverlay'
import { blurPage } from './blurPage'

export type MessageItemVerticalType = 'quote' | 'copy' | 'recall' | 'forward' | 'translation' | 'report'

export interface LongPressMenu {
  isMe: boolean
  /** In display order. */
  items: readonly MessageItemVerticalType[]
  /** Called whenever the overlay has been closed, before the callback of the selected item. */
  onDismiss(): void
  onItemTap(item: MessageItemVerticalType): void
  /** If missing, no reactions are offered. */
  onEmoSelect?: ((emoji: ReactionKey) => void) | undefined
  /** Index of the user's current reaction in `reactionKeys`. */
  currentSelectEmoIndex?: number | undefined
}

const overlay = page<{ pressed: HTMLElement; menu: LongPressMenu }, () => void>(
  '/AnimatedScaleOverlay',
  () => AnimatedScaleOverlay,
  { kind: 'dialog', isAnimated: false },
)

/** Duration of the closing animation, which moves the message back to its place, in ms. */
const closeDuration = 200

export const MessageLongTapVerticalTools = {
  /** Shows the menu of a pressed element, and runs the selected action. */
  async showCustomOverlay(pressed: HTMLElement, menu: LongPressMenu): Promise<void> {
    const removeBlur = blurPage(pressed)
    const selectedAction = await overlay.open({ pressed, menu })
    removeBlur(closeDuration)
    await new Promise((resolve) => setTimeout(resolve, closeDuration))
    menu.onDismiss()
    selectedAction?.()
  },

  /** Call when the message no longer exists. */
  hideCustomOverlay(): void {
    overlay.close()
  },
}
