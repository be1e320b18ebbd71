import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import styles from './GameReplyForMe.module.css'

/** Under what the story has told last: offers answers to it. */
export const GameReplyForMe = observer(function GameReplyForMe({ message }: BubbleProps) {
  const { game } = useConversation()
  if (!game || game.isOver || !message.isLatestGameMessage) return null
  const ask = (event: { stopPropagation(): void }) => {
    event.stopPropagation()
    game.replyForMe(message)
  }
  return (
    <button type="button" className={styles.chip} onClick={ask}>
      <SvgIcon name="reply_for_me_icon" size={16} />
      {S.current.replyForMe}
    </button>
  )
})
