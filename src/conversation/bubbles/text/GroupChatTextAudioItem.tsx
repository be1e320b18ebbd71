import { observer } from 'mobx-react-lite'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import type { BodyProps } from '../frame/BodyProps'
import { WithReactions } from '../reactions/WithReactions'
import styles from './GroupChatTextAudioItem.module.css'
import { TextBody } from './TextBody'

/** What somebody said to the phone. */
export const GroupChatTextAudioItem = observer(function GroupChatTextAudioItem({ message }: BodyProps) {
  return (
    <WithReactions message={message} endsInBubble>
      <TextBody message={message} />
      <PictureIcon name="ic_group_message_audio" size={16} className={styles.mark} />
    </WithReactions>
  )
})
