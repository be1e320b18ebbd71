import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { useConversation } from '../../screen/Conversation'
import type { BodyProps } from './BodyProps'
import styles from './GroupChatBaseUserInfoItem.module.css'

/**
 * Who says it, around what is said. The body fills the column beside the avatar: it may be several elements, one below
 * the other, which stand at the sender's side. For the coloured bubble it has `var(--bubble)` and `var(--bubble-radius)`.
 */
export const GroupChatBaseUserInfoItem = observer(function GroupChatBaseUserInfoItem({
  message,
  children,
}: BodyProps & { children: ReactNode }) {
  const { userId } = useConversation()
  return (
    <div className={styles.row} data-role={message.getRoleEnum(userId)}>
      <small>{message.sender_user?.username}</small>
      {children}
    </div>
  )
})
