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

/** The coloured bubble with a message's text, or with what the assistant says in place of one. */
export const TextBubble = observer(function TextBody({ message }: BubbleProps) {
  const { isGameRoom, userId } = useConversation()
  const speaks = isGameRoom && !!message.voice
  return (
    <div className={styles.bubble} data-role={message.getRoleEnum(userId)} data-speaks={speaks || undefined}>
      <Content message={message} />
      {speaks && <SvgIcon name="icon_game_zorvi" size={20} className={styles.badge} />}
    </div>
  )
})

const Content = observer(function Content({ message }: BubbleProps) {
  const { isGameRoom } = useConversation()
  const { body, isByAssistant, translation, voice } = message
  if (isByAssistant && translation?.key === 'welcome_to_zorvi') return <ClickableCreateGroupText />
  if (body.kind === 'tasks') return <GroupChatPendingTaskWidget message={message} />
  return (
    <>
      {body.kind === 'search' && <SearchResultImages message={message} />}
      <MessageText message={message} />
      {isGameRoom && isByAssistant && voice && <VoiceWidget key={voice.uri} voice={voice} />}
    </>
  )
})
