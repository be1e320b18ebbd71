import { observer } from 'mobx-react-lite'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { mentionsApart } from '../../../ui/widgets/text/mentionsApart'
import { useConversation } from '../../Conversation'
import type { BodyProps } from './BodyProps'
import styles from './QuoteCard.module.css'
import { QuotedStill } from './QuotedStill'
import { quotePreview } from './quotePreview'

/** Under an answer, what it answers. A tap leads there. */
export const QuoteCard = observer(function QuoteCard({ message }: BodyProps) {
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
        {mentionsApart(text)}
      </p>
      {thumbnail && <QuotedStill of={thumbnail} width={44} height={30} />}
    </TapHigh>
  )
})
