/*
 * Puts an optional thumbnail in front of the message's title or text. Both are derived from the
 * message model during rendering, so the observer follows changes to the observable fields read
 * here.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { getQuoteMedia } from '../../model/message/getQuoteMedia'
import { messageTitleOrText } from '../../model/message/messageSummary'
import { isolateMentions } from '../../ui/widgets/text/isolateMentions'
import { QuoteThumbnail } from '../bubbles/frame/QuoteThumbnail'
import styles from './QuotePreview.module.css'

/** One-line preview of a quoted message. */
export const QuotePreview = observer(function QuotePreview({ message }: { message: GroupChatMessageModel }) {
  const { body } = message
  const thumbnail = getQuoteMedia(message)
  // Used when the message yields no title or text, an empty string included. Other kinds then show
  // an empty span.
  const fallbackTitle = body.kind === 'report' ? S.current.research : body.kind === 'slides' ? 'PPT' : ''
  return (
    <>
      {thumbnail && <QuoteThumbnail thumbnail={thumbnail} width={41} height={24} />}
      <span className={`${styles.text} ${thumbnail ? styles.quiet : ''}`} dir="auto">
        {isolateMentions(messageTitleOrText(message) || fallbackTitle)}
      </span>
    </>
  )
})
