/*
 * Shows the controller's quoted message in a bar with a close button, and nothing while none is
 * set. As an observer it follows `controller.quotedMessage`, so the close button only has to clear
 * that field to make the bar go away.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { useConversation } from '../Conversation'
import styles from './MessageInputQuoteWidget.module.css'
import { QuotePreview } from './QuotePreview'

/** Preview of the message that the user is replying to. */
export const MessageInputQuoteWidget = observer(function MessageInputQuoteWidget() {
  const { controller } = useConversation()
  const { quotedMessage } = controller
  if (!quotedMessage) return null

  const close = () => {
    controller.quotedMessage = undefined
  }
  // The key makes React mount a fresh CommonErrorWidget once a message with another key is quoted,
  // so state kept for the previous one isn't carried over.
  return (
    <div className={styles.bar}>
      <SvgIcon name="quote" size={24} />
      <div className={styles.preview}>
        <CommonErrorWidget key={quotedMessage.key} resetKey={quotedMessage}>
          <QuotePreview message={quotedMessage} />
        </CommonErrorWidget>
      </div>
      <button type="button" aria-label={S.current.close} onClick={close}>
        <SvgIcon name="quote_close" size={24} />
      </button>
    </div>
  )
})
