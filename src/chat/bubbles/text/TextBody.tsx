/*
 * Draws the bubble, marked with the sender's role as seen by the current user, and chooses what
 * goes inside. `Content` goes from the special cases to the general one: the welcome, then tasks,
 * then the text, with found images above it for a search.
 */
import { observer } from 'mobx-react-lite'
import { useConversation } from '../../screen/Conversation'
import { ClickableCreateGroupText } from '../ClickableCreateGroupText'
import type { BodyProps } from '../frame/BodyProps'
import { GroupChatPendingTaskWidget } from '../GroupChatPendingTaskWidget'
import { FoundImages } from '../search/FoundImages'
import { MessageText } from './MessageText'
import styles from './TextBody.module.css'

/** The coloured bubble with a message's text, or with what the assistant says in place of one. */
export const TextBody = observer(function TextBody({ message }: BodyProps) {
  const { userId } = useConversation()
  return (
    <div className={styles.bubble} data-role={message.getRoleEnum(userId)}>
      <Content message={message} />
    </div>
  )
})

const Content = observer(function Content({ message }: BodyProps) {
  const { body, isByAssistant, translation } = message
  // This is tested before the body's kind, so the welcome replaces whatever else would be shown. A
  // person's message with the same key is drawn as usual.
  if (isByAssistant && translation?.key === 'welcome_to_zorvi') return <ClickableCreateGroupText />
  if (body.kind === 'tasks') return <GroupChatPendingTaskWidget message={message} />
  return (
    <>
      {body.kind === 'search' && <FoundImages message={message} />}
      <MessageText message={message} />
    </>
  )
})
