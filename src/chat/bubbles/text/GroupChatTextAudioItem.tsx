/*
 * Draws the message's content as plain text, with the same styles as a typed message; no sound is
 * played here.
 */
import { observer } from 'mobx-react-lite'
import type { BodyProps } from '../frame/BodyProps'
import styles from './GroupChatTextItem.module.css'

/** What somebody said to the phone. */
export const GroupChatTextAudioItem = observer(function GroupChatTextAudioItem({ message }: BodyProps) {
  return <p className={styles.bubble}>{message.content}</p>
})
