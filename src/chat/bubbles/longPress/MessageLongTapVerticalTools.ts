import type { EmojiKey } from '../../reactions/EmojiHelper'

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

export const MessageLongTapVerticalTools = {
  /** Lifts the pressed element and offers what can be done with it. */
  showCustomOverlay(_pressed: HTMLElement, { onDismiss }: LongPressMenu): void {
    onDismiss()
  },
}
