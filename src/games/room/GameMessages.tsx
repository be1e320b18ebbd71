import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { MessageListView } from '../../conversation/list/MessageListView'
import { S } from '../../l10n/S'
import { ZorviThinkingWidget } from '../../ui/widgets/motion/ZorviThinkingWidget'
import type { GameConversation } from './GameConversation'
import styles from './GameMessages.module.css'
import type { GameRoom } from './GameRoom'

interface Props {
  room: GameRoom
  conversation: GameConversation
}

/** The story so far, or with less around it only what was said last. */
export const GameMessages = observer(function GameMessages({ room, conversation }: Props) {
  const { controller, scroller, sections } = conversation
  const { isCompactMode, incoming } = controller
  const [goBack, setGoBack] = useState<() => void>()
  const [isUnfolding, setUnfolding] = useState(false)
  const toggle = () => {
    if (!isCompactMode) setGoBack(() => scroller.savePosition())
    setUnfolding(isCompactMode)
    controller.toggleMode()
    if (isCompactMode) requestAnimationFrame(() => goBack?.())
  }
  return (
    <div
      className={styles.story}
      data-compact={isCompactMode || undefined}
      data-unfolding={isUnfolding || undefined}
      onAnimationEnd={() => setUnfolding(false)}
    >
      <MessageListView sections={sections} scroller={scroller} />
      <div className={styles.below}>
        {incoming.gameThinkingState > 0 && (
          <ZorviThinkingWidget
            isCustomText
            text={`${incoming.gameNpcName || 'Some one'} ${S.current.isTyping}`}
          />
        )}
        {room.gameState === 'inProgress' && !room.replySuggestions.showHintChips && (
          <button
            type="button"
            role="switch"
            aria-checked={isCompactMode}
            className={styles.focus}
            onClick={(event) => {
              event.stopPropagation()
              toggle()
            }}
          >
            {S.current.focusMode}
            <i />
          </button>
        )}
      </div>
    </div>
  )
})
