import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { page } from '../../../core/navigator/page'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { MessageLikeDisplayWidget } from './MessageLikeDisplayWidget'
import { sortedReactions } from './sortedReactions'
import styles from './WithReactions.module.css'

/** Lists who has reacted to a message. */
const reactionListSheet = page(
  '/MessageLikeBottomDisplayWidget',
  async () => (await import('./MessageLikeBottomDisplayWidget')).MessageLikeBottomDisplayWidget,
  { kind: 'sheet' },
)

interface Props extends BubbleProps {
  className?: string | undefined
  /** True if the reactions overlap the sender's colored bubble, and not a card or an image. */
  isOnBubble?: boolean
  children: ReactNode
}

/** A bubble with its reactions at the bottom edge. */
export const WithReactions = observer(function WithReactions({
  message,
  className = '',
  isOnBubble = false,
  children,
}: Props) {
  const { group, isGameRoom, userId } = useConversation()
  const votes = isGameRoom ? [] : sortedReactions(message.votes)
  return (
    <div className={`${styles.place} ${className}`} data-role={message.getRoleEnum(userId)}>
      {children}
      {votes.length > 0 && (
        <div className={styles.strip} data-bubble={isOnBubble || undefined}>
          <MessageLikeDisplayWidget
            votes={votes}
            onTap={() => reactionListSheet.open({ message, imGroupId: group.imGroupId })}
          />
        </div>
      )}
    </div>
  )
})
