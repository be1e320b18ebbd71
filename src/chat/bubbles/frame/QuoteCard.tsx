/*
 * Shows a message's parent as a small card, with the text and still that `quotePreview` works out
 * for it. A tap hands the parent's id to the conversation's controller.
 */
import { observer } from 'mobx-react-lite'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../screen/Conversation'
import type { BodyProps } from './BodyProps'
import styles from './QuoteCard.module.css'
import { QuotedStill } from './QuotedStill'
import { quotePreview } from './quotePreview'

/** Under an answer, what it answers. A tap leads there. */
export const QuoteCard = observer(function QuoteCard({ message }: BodyProps) {
  const { controller } = useConversation()
  const { parent } = message
  const { id } = parent ?? {}
  // Without a sender there is nobody to name, and without an id there is nowhere to lead, so no
  // card is drawn.
  if (!parent?.sender_user || !id) return null
  const preview = quotePreview(parent)
  return (
    <TapHigh className={styles.card} onTap={() => void controller.reIndexMessage(id)}>
      {preview && <p className={styles.text}>{preview.text}</p>}
      {preview?.thumbnail && <QuotedStill of={preview.thumbnail} width={44} height={30} />}
    </TapHigh>
  )
})
