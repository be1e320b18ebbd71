/*
 * Keeps the text bubble and the audio mark inside one `WithReactions`, so that both belong to the
 * content that reactions apply to. The text takes the same path through `TextBubble` as a typed
 * message.
 */
import { observer } from 'mobx-react-lite'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import type { BubbleProps } from '../frame/BubbleProps'
import { WithReactions } from '../reactions/WithReactions'
import styles from './GroupChatTextAudioItem.module.css'
import { TextBubble } from './TextBubble'

/** A dictated message. */
export const GroupChatTextAudioItem = observer(function GroupChatTextAudioItem({ message }: BubbleProps) {
  return (
    <WithReactions message={message} isOnBubble>
      <TextBubble message={message} />
      <SvgIcon name="ic_group_message_audio" size={16} className={styles.mark} />
    </WithReactions>
  )
})
