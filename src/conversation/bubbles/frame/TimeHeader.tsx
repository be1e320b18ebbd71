import { observer } from 'mobx-react-lite'
import {
  type GroupChatMessageModel,
  timeHeaderGapMinutes,
} from '../../../model/message/GroupChatMessageModel'
import type { BubbleProps } from './BubbleProps'
import { formatSmartDate } from './formatSmartDate'
import styles from './TimeHeader.module.css'

/** The time of a message, shown above it if the previous one is old enough. */
export const TimeHeader = observer(function TimeHeader({
  message,
  isAlwaysShown = false,
}: BubbleProps & {
  /** Shows the time even if the previous message is more recent. */
  isAlwaysShown?: boolean
}) {
  const isShown = isAlwaysShown || (message.timeGapMinutes ?? 0) >= timeHeaderGapMinutes
  const time = isShown ? getTime(message) : undefined
  return time ? <time className={styles.time}>{formatSmartDate(time)}</time> : null
})

/** Prefers the time of the messaging service, which is the same for all members. */
const getTime = ({ imServerTime, writtenAt }: GroupChatMessageModel) => imServerTime ?? writtenAt
