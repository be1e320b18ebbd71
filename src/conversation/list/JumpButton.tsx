import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import { useConversation } from '../Conversation'
import styles from './JumpButton.module.css'
import type { MessageScroll } from './MessageScroll'

/** The way back to the newest message, while that is more than a screen away. */
export const JumpButton = observer(function JumpButton({ scroll }: { scroll: MessageScroll }) {
  const { controller } = useConversation()
  return (
    <button
      type="button"
      className={styles.button}
      data-shown={controller.showScrollToBottom}
      aria-label={S.current.newestMessage}
      inert={!controller.showScrollToBottom}
      onClick={() => scroll.toNewest()}
    >
      <img src={picture('quote_scroll_icon')} alt="" />
    </button>
  )
})
