import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { captionOf } from '../../model/message/summary'
import { thumbnailOf } from '../../model/message/thumbnailOf'
import { mentionsApart } from '../../ui/widgets/text/mentionsApart'
import { QuotedStill } from '../bubbles/frame/QuotedStill'
import styles from './QuotePreview.module.css'

/** The quoted message in one line. */
export const QuotePreview = observer(function QuotePreview({ message }: { message: GroupChatMessageModel }) {
  const { body } = message
  const thumbnail = thumbnailOf(message)
  const untitled = body.kind === 'report' ? S.current.research : body.kind === 'slides' ? 'PPT' : ''
  return (
    <>
      {thumbnail && <QuotedStill of={thumbnail} width={41} height={24} />}
      <span className={`${styles.text} ${thumbnail ? styles.quiet : ''}`} dir="auto">
        {mentionsApart(captionOf(message) || untitled)}
      </span>
    </>
  )
})
