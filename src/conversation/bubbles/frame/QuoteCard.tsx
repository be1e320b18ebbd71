import { observer } from 'mobx-react-lite'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { isolateMentions } from '../../../ui/widgets/text/isolateMentions'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from './BubbleProps'
import { getQuoteCardContent } from './getQuoteCardContent'
import styles from './QuoteCard.module.css'
import { QuoteThumbnail } from './QuoteThumbnail'

/** The quoted message, shown below a reply. Tapping it scrolls to the original. */
export const QuoteCard = observer(function QuoteCard({ message }: BubbleProps) {
  const { controller } = useConversation()
  const { parent } = message
  const id = parent?.id ?? parent?.third_message_id
  if (!parent?.sender_user || !id) return null
  const { sender, text, thumbnail } = getQuoteCardContent(parent)
  // A recalled message is only a notice, and can't be scrolled to.
  const exists = parent.body.kind !== 'notice'
  return (
    <TapHigh className={styles.card} onTap={exists ? () => void controller.reIndexMessage(id) : undefined}>
      {/* The text determines the direction, not the name. */}
      <p className={styles.text} dir="auto">
        {sender !== undefined && (
          <>
            <bdi>{sender}</bdi>:
          </>
        )}
        {isolateMentions(text)}
      </p>
      {thumbnail && <QuoteThumbnail thumbnail={thumbnail} width={44} height={30} />}
    </TapHigh>
  )
})
