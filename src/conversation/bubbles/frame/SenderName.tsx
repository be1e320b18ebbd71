/*
 * Renders the line above a bubble that says who is speaking: a character's name and avatar take
 * precedence over those of the user who sent the message. In a game room the avatar stands beside
 * the name, while elsewhere the assistant gets a tag. Tapping the line opens the avatar in the
 * image viewer, if there is one. senderName supplies the name when there is no character and can
 * be called without the component.
 */
import { observer } from 'mobx-react-lite'
import { assistantId } from '../../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { downloadMedia } from '../../../ui/media/download/downloadMedia'
import { ImageViewerDialog } from '../../../ui/media/viewer/ImageViewerDialog'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from './BubbleProps'
import styles from './SenderName.module.css'

/** The name of the sender or game character, shown above a bubble. */
export const SenderName = observer(function SenderName({ message }: BubbleProps) {
  const { isGameRoom } = useConversation()
  const { sender_user: sender, sender_npc: character } = message
  const isAssistant = sender?.id === assistantId
  // A character without an avatar doesn't fall back to the sender's picture. The empty string then
  // also turns off the tap.
  const avatarUrl = (character ? character.avatar : sender?.avatar_url) ?? ''
  return (
    <TapHigh
      className={`${styles.name} ${isGameRoom ? styles.inGame : ''}`}
      onTap={
        avatarUrl
          ? () =>
              ImageViewerDialog.showToEdit(
                [{ url: avatarUrl }],
                0,
                () => void downloadMedia('image', { url: avatarUrl }),
              )
          : undefined
      }
    >
      {isGameRoom && (
        <GroupMemberAvatar
          avatarUrl={avatarUrl}
          width={24}
          height={24}
          radius={24}
          isAssistant={isAssistant}
        />
      )}
      <span>{character ? character.name : senderName(message)}</span>
      {isAssistant && !isGameRoom && <SvgIcon name="zorvi_tag" size={19} className={styles.tag} />}
    </TapHigh>
  )
})

/** Returns the nickname given by the signed-in user, or else the name in the group. */
export function senderName({ sender_user: sender }: GroupChatMessageModel): string {
  // Empty strings are skipped too: a remark of '' and the nickname 'Ann' give 'Ann'.
  return sender?.user_remark || sender?.usernick || sender?.username || ''
}
