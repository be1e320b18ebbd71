import { observer } from 'mobx-react-lite'
import { assistantId } from '../../../model/message/GroupChatMentionUserModel'
import { memberProfilePage } from '../../../routes/pages'
import { useLongPress } from '../../../ui/gestures/useLongPress'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from './BubbleProps'
import styles from './SenderAvatar.module.css'
import { senderName } from './SenderName'

/** The sender's avatar. Tapping it opens their profile, and a long press mentions them. */
export const SenderAvatar = observer(function SenderAvatar({ message }: BubbleProps) {
  const { composer, group, ownAvatarUrl, userId } = useConversation()
  const { sender_user: sender } = message
  const isOwn = message.getRoleEnum(userId) === 'me'
  const name = senderName(message)
  // Mentions use the name that everyone knows, not the nickname given by the user.
  const publicName = sender?.usernick || sender?.username || ''
  const mention = () => composer.insertMentionExternal(sender!.id!, publicName)
  const { onPointerDown, ...longPressProps } = useLongPress(
    !isOwn && sender?.id && publicName ? mention : undefined,
  )
  return (
    <TapHigh
      className={styles.avatar}
      aria-label={name || undefined}
      onTap={sender && (() => void memberProfilePage.open({ person: sender, group }))}
      // A long press must not also open the message menu.
      onPointerDown={(event) => {
        event.stopPropagation()
        onPointerDown?.(event)
      }}
      {...longPressProps}
    >
      <GroupMemberAvatar
        avatarUrl={(isOwn && ownAvatarUrl) || (sender?.avatar_url ?? '')}
        width={40}
        height={40}
        radius={4}
        isAssistant={sender?.id === assistantId}
      />
      {sender?.authentication && <img className={styles.badge} src={svgUrl('ic_big_v')} alt="" />}
    </TapHigh>
  )
})
