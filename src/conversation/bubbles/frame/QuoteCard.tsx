import { observer } from 'mobx-react-lite'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { isolateMentions } from '../../../ui/widgets/text/isolateMentions'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from './BubbleProps'
import styles from './QuoteCard.module.css'
import { QuoteThumbnail } from './QuoteThumbnail'
import { quotePreview } from './quotePreview'

/** Under an answer, what it answers. A tap leads there. */
export const QuoteCard = observer(function QuoteCard({ message }: BubbleProps) {
  const { controller } = useConversation()
  const { parent } = message
  const id = parent?.id ?? parent?.third_message_id
  if (!parent?.sender_user || !id) return null
  const { sender, text, thumbnail } = quotePreview(parent)
  // Of a message that was taken back, only that is left to be said.
  const isThere = parent.body.kind !== 'notice'
  return (
    <TapHigh className={styles.card} onTap={isThere ? () => void controller.reIndexMessage(id) : undefined}>
      {/* The text says in which direction it runs, whatever the name is written in. */}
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
