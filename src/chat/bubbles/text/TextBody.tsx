import { observer } from 'mobx-react-lite'
import { GroupAssistantActionType } from '../../../model/message/GroupAssistantActionType'
import { useConversation } from '../../screen/Conversation'
import type { BodyProps } from '../frame/BodyProps'
import { FoundImages } from '../search/FoundImages'
import { ClickableCreateGroupText } from '../system/ClickableCreateGroupText'
import { GroupChatPendingTaskWidget } from '../tasks/GroupChatPendingTaskWidget'
import { isTaskSummary } from '../tasks/taskSummary'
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
  const { assistant_action_type: action, isByAssistant, translation } = message
  if (!isByAssistant) return <MessageText message={message} />
  if (translation?.key === 'welcome_to_zorvi') return <ClickableCreateGroupText />
  if (isTaskSummary(message)) return <GroupChatPendingTaskWidget message={message} />
  return (
    <>
      {action === GroupAssistantActionType.search && <FoundImages message={message} />}
      <MessageText message={message} />
    </>
  )
})
