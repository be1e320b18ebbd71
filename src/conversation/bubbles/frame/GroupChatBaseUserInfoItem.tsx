/*
 * Arranges the parts around a bubble according to the sender's role and the kind of room. Game
 * rooms leave out the avatar, the quote card and the thinking animation, and add a reply element
 * of their own. As an observer, the frame renders again when observable state it has read changes,
 * such as the send status or the highlight.
 */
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
 * The frame around a message, with its sender, time, quote and status. The children fill the column beside the avatar,
 * aligned with the sender's side. They can use `var(--bubble)` and `var(--bubble-radius)` for a colored bubble, and
 * `var(--column)` for its maximum width.
 */
export const GroupChatBaseUserInfoItem = observer(function GroupChatBaseUserInfoItem({
  message,
  children,
}: BubbleProps & { children: ReactNode }) {
  const conversation = useConversation()
  const { controller, isGameRoom, userId } = conversation
  // The role is relative to the current user. For 'me' the name is left out, and a spinner may
  // follow the column until the message has been sent.
  const role = message.getRoleEnum(userId)
  // These handlers go on the line with the avatar and the column, so pressing the time above or
  // the quote below doesn't open this menu. The avatar stops its own pointer-down events from
  // reaching them.
  const longPressProps = useLongPressMenu((bubble) => void openMessageMenu(bubble, message, conversation))
  // In games, only the players' messages have a time.
  const isStory = isGameRoom && (role === 'zovri' || message.sender_npc !== undefined)
  // A timeout ends this too, so the animation doesn't go on while the status is still at start.
  const isAssistantWorking =
    message.loading_status === ZorviLoadingStatus.start && !message.zorviLoadingStatusIsTimeout

  // React omits an attribute that is undefined, whereas `false` would be written as
  // data-game="false" and still match a selector that only tests for its presence.
  return (
    <article className={styles.row} data-role={role} data-game={isGameRoom || undefined}>
      {!isStory && <TimeHeader message={message} isAlwaysShown={isGameRoom} />}
      <div className={styles.line} data-highlighted={message.isHighlighted} {...longPressProps}>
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
      {isAssistantWorking && !isGameRoom && (
        <div className={styles.thinking}>
          <ZorviThinkingWidget text={controller.members.zorviNickName} />
        </div>
      )}
    </article>
  )
})
