import { observer } from 'mobx-react-lite'
import { useEffect, useMemo, useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { GroupChatMessageItem } from '../bubbles/GroupChatMessageItem'
import { MessageComposer } from '../composer/MessageComposer'
import { MessageInputController } from '../composer/MessageInputController'
import { GroupChatMessageController } from '../controller/GroupChatMessageController'
import { type Conversation, ConversationContext } from './Conversation'
import styles from './GroupChatMessagePage.module.css'

interface Props {
  /** The messaging service's id of the group. */
  groupId: string
  /** The group's name, as far as whoever opens it knows. */
  parentGroupName: string
  /** The user's own chat with the assistant. */
  zorvi: boolean
}

export const GroupChatMessagePage = observer(function GroupChatMessagePage({
  groupId,
  parentGroupName,
  zorvi,
}: Props) {
  const [controller] = useState(() => new GroupChatMessageController(groupId))
  const [composer] = useState(() => new MessageInputController(controller, zorvi))

  useEffect(() => {
    const agora = locator.find(AgoraLogic)
    controller.onInit()
    composer.onInit()
    void controller.history.getHistoryMessage()
    void agora.removeReadStatus(groupId).then(() => agora.refreshUnread(groupId))
    return () => {
      composer.onClose()
      controller.onClose()
      void agora.refreshUnread(groupId)
    }
  }, [controller, composer, groupId])

  const conversation = useMemo(
    (): Conversation => ({
      controller,
      composer,
      imGroupId: groupId,
      groupName: parentGroupName,
      zorvi,
      userId: controller.currentUserId,
      isGameRoom: false,
      scrollToMessage: async () => {},
      scrollToNewest: () => {},
    }),
    [controller, composer, groupId, parentGroupName, zorvi],
  )
  return (
    <ConversationContext value={conversation}>
      <div className={styles.page}>
        <ComAppBar title={parentGroupName} />
        <ol className={styles.messages}>
          {controller.messageList.map((message) => (
            <li key={message.key}>
              <GroupChatMessageItem message={message} />
            </li>
          ))}
        </ol>
        <MessageComposer />
      </div>
    </ConversationContext>
  )
})
