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
  const { controller, scroll, sections } = conversation
  const { isCompactMode, receiving } = controller
  const [goBack, setGoBack] = useState<() => void>()
  const [isUnfolding, setUnfolding] = useState(false)
  const toggle = () => {
    if (!isCompactMode) setGoBack(() => scroll.remember())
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
      <MessageListView sections={sections} scroll={scroll} />
      <div className={styles.below}>
        {receiving.gameThinkingState > 0 && (
          <ZorviThinkingWidget
            isCustomText
            text={`${receiving.gameNpcName || 'Some one'} ${S.current.isTyping}`}
          />
        )}
        {room.gameState === 'inProgress' && !room.replies.showHintChips && (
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
