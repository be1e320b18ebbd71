import { observer } from 'mobx-react-lite'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import type { BubbleProps } from './BubbleProps'
import { formatSmartDate } from './formatSmartDate'
import styles from './TimeHeader.module.css'

/** When it was said, above a message that comes some minutes after the one before it. */
export const TimeHeader = observer(function TimeHeader({
  message,
  isAlwaysShown = false,
}: BubbleProps & {
  /** However soon it comes. */
  isAlwaysShown?: boolean
}) {
  const time = isAlwaysShown || (message.timeGapMinutes ?? 0) >= 5 ? timeOf(message) : undefined
  return time ? <time className={styles.time}>{formatSmartDate(time)}</time> : null
})

/** The messaging service's clock is the same for everybody. */
const timeOf = ({ imServerTime, writtenAt }: GroupChatMessageModel) => imServerTime ?? writtenAt
