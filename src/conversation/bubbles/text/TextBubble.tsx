/*
 * Draws the frame of a bubble and chooses what goes into it. `TextBubble` marks the frame with the
 * sender's role and whether it has a voice, and `Content` picks a welcome text, a task list or the
 * message text, with found images above it and a voice player below it.
 */
import { observer } from 'mobx-react-lite'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { VoiceWidget } from '../../../voice/VoiceWidget'
import { useConversation } from '../../Conversation'
import { ClickableCreateGroupText } from '../ClickableCreateGroupText'
import type { BubbleProps } from '../frame/BubbleProps'
import { GroupChatPendingTaskWidget } from '../GroupChatPendingTaskWidget'
import { SearchResultImages } from '../search/SearchResultImages'
import { MessageText } from './MessageText'
import styles from './TextBubble.module.css'

/** The colored bubble with a message's text, a list of tasks or the assistant's welcome message. */
export const TextBubble = observer(function TextBubble({ message }: BubbleProps) {
  const { isGameRoom, userId } = useConversation()
  // The badge needs only a game room and a voice, while the player in `Content` also needs the
  // assistant as the sender.
  const hasVoice = isGameRoom && !!message.voice
  return (
    <div
      className={styles.bubble}
      data-role={message.getRoleEnum(userId)}
      data-speaks={hasVoice || undefined}
    >
      <Content message={message} />
      {hasVoice && <SvgIcon name="icon_game_zorvi" size={20} className={styles.badge} />}
    </div>
  )
})

const Content = observer(function Content({ message }: BubbleProps) {
  const { isGameRoom } = useConversation()
  const { body, isByAssistant, translation, voice } = message
  // Comes before the check of the body, so the welcome message replaces a body of whatever kind.
  if (isByAssistant && translation?.key === 'welcome_to_zorvi') return <ClickableCreateGroupText />
  if (body.kind === 'tasks') return <GroupChatPendingTaskWidget message={message} />
  // The key gives another recording a new `VoiceWidget`, so no state of the previous one carries
  // over.
  return (
    <>
      {body.kind === 'search' && <SearchResultImages message={message} />}
      <MessageText message={message} />
      {isGameRoom && isByAssistant && voice && <VoiceWidget key={voice.uri} voice={voice} />}
    </>
  )
})
