/*
 * Offers a button below the latest message of a running game that asks the game to reply on the
 * user's behalf, and renders nothing in all other cases.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import styles from './GameReplyForMe.module.css'

/** Suggests replies to the newest message of the story. */
export const GameReplyForMe = observer(function GameReplyForMe({ message }: BubbleProps) {
  const { game } = useConversation()
  if (!game || game.isOver || !message.isLatestGameMessage) return null
  const handleClick = (event: { stopPropagation(): void }) => {
    // Keeps the tap from also reaching click handlers of the elements around the button.
    event.stopPropagation()
    game.replyForMe(message)
  }
  return (
    <button type="button" className={styles.chip} onClick={handleClick}>
      <SvgIcon name="reply_for_me_icon" size={16} />
      {S.current.replyForMe}
    </button>
  )
})
