import { observer } from 'mobx-react-lite'
import { parseTaskSummary } from '../../model/message/parseTaskSummary'
import type { BubbleProps } from './frame/BubbleProps'
import styles from './GroupChatPendingTaskWidget.module.css'

/** Lists the tasks that the group has just agreed on or, if the user asked for them, all pending ones. */
export const GroupChatPendingTaskWidget = observer(function GroupChatPendingTaskWidget({
  message,
}: BubbleProps) {
  const { intro, tasks, question } = parseTaskSummary(message)
  if (tasks.length === 0) return <p className={styles.text}>{intro}</p>
  return (
    <div className={styles.text}>
      <p>{intro}</p>
      <ul>
        {tasks.map(({ itemIndex, title, content }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they come as one list and never change
          <li key={index}>
            <h3>
              {itemIndex !== undefined && <b>{itemIndex}.</b>}
              {title}
            </h3>
            {content && <p>{content}</p>}
          </li>
        ))}
      </ul>
      <p>{question}</p>
    </div>
  )
})
