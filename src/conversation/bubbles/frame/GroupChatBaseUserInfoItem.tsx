import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { S } from '../../../l10n/S'
import { ZorviLoadingStatus } from '../../../model/message/GroupChatMessageModel'
import { ZorviThinkingWidget } from '../../../ui/widgets/motion/ZorviThinkingWidget'
import { Spinner } from '../../../ui/widgets/Spinner'
import { useConversation } from '../../Conversation'
import { GameReplyForMe } from '../game/GameReplyForMe'
import type { BubbleProps } from './BubbleProps'
import { openMessageMenu } from './bubbleActions'
import styles from './GroupChatBaseUserInfoItem.module.css'
import { QuoteCard } from './QuoteCard'
import { SenderAvatar } from './SenderAvatar'
import { SenderName } from './SenderName'
import { TimeHeader } from './TimeHeader'
import { useLongPressMenu } from './useLongPressMenu'

/**
 * Who says it, around what is said. The body fills the column beside the avatar: it may be several elements, one below
 * the other, which stand at the sender's side. For the coloured bubble it has `var(--bubble)` and `var(--bubble-radius)`,
 * and `var(--column)` for the widest it may be.
 */
export const GroupChatBaseUserInfoItem = observer(function GroupChatBaseUserInfoItem({
  message,
  children,
}: BubbleProps & { children: ReactNode }) {
  const conversation = useConversation()
  const { controller, isGameRoom, userId } = conversation
  const role = message.getRoleEnum(userId)
  const hold = useLongPressMenu((bubble) => void openMessageMenu(bubble, message, conversation))
  // A story has no clock; what the players say in it has.
  const isTold = isGameRoom && (role === 'zovri' || message.sender_npc !== undefined)
  const isAnswerAwaited =
    message.loading_status === ZorviLoadingStatus.start && !message.zorviLoadingStatusIsTimeout

  return (
    <article className={styles.row} data-role={role} data-game={isGameRoom || undefined}>
      {!isTold && <TimeHeader message={message} isAlwaysShown={isGameRoom} />}
      <div className={styles.line} data-highlighted={message.isHighlighted} {...hold}>
        {!isGameRoom && <SenderAvatar message={message} />}
        <div className={styles.column}>
          {role !== 'me' && <SenderName message={message} />}
          {children}
        </div>
        {role === 'me' && message.sendStatus !== 'success' && (
          <span className={styles.sending} role="img" aria-label={S.current.waiting}>
            <Spinner size={12} color="var(--pink)" />
          </span>
        )}
      </div>
      {isGameRoom && <GameReplyForMe message={message} />}
      {message.parent && !isGameRoom && <QuoteCard message={message} />}
      {isAnswerAwaited && !isGameRoom && (
        <div className={styles.thinking}>
          <ZorviThinkingWidget text={controller.members.zorviNickName} />
        </div>
      )}
    </article>
  )
})
