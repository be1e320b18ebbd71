/*
 * Draws the message's content in a bubble and, as an observer, redraws when observable content
 * changes.
 */
import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'
import styles from './GroupChatTextItem.module.css'

/** What somebody wrote. */
export const GroupChatTextItem = observer(function GroupChatTextItem({ message }: BodyProps) {
  return <p className={styles.bubble}>{message.content}</p>
})
