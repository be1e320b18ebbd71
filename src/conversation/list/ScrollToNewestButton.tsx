/*
 * The controller decides whether the button shows, and the scroller does the work on a click.
 * While hidden, the button stays in the page, where `inert` keeps it from being focused or
 * clicked, and `data-shown` exposes the state to the stylesheet.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { useConversation } from '../Conversation'
import type { MessageScroller } from './MessageScroller'
import styles from './ScrollToNewestButton.module.css'

/** Scrolls to the newest message. Visible while that message is more than a screen away. */
export const ScrollToNewestButton = observer(function ScrollToNewestButton({
  scroller,
}: {
  scroller: MessageScroller
}) {
  const { controller } = useConversation()
  return (
    <button
      type="button"
      className={styles.button}
      data-shown={controller.showScrollToBottom}
      aria-label={S.current.newestMessage}
      inert={!controller.showScrollToBottom}
      onClick={() => scroller.scrollToNewest()}
    >
      <img src={svgUrl('quote_scroll_icon')} alt="" />
    </button>
  )
})
