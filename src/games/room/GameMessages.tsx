/*
 * Lays out the story of a game with the typing indicator and the focus mode switch below it. The
 * controller holds the mode, while this component remembers only the scroll position to return to
 * and whether the list is unfolding.
 */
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

/** The messages of a game, or only the latest ones in focus mode. */
export const GameMessages = observer(function GameMessages({ room, conversation }: Props) {
  const { controller, scroller, chunks } = conversation
  const { isCompactMode, incoming } = controller
  const [restorePosition, setRestorePosition] = useState<() => void>()
  const [isExpanding, setExpanding] = useState(false)
  const toggleFocusMode = () => {
    // React calls the arrow as an updater and stores what it returns, the function that restores
    // the position. Passed directly, that function would itself be called as the updater.
    if (!isCompactMode) setRestorePosition(() => scroller.savePosition())
    // `isCompactMode` is still the value from the last render, so it tells which mode is being
    // left, even after the toggle below.
    setExpanding(isCompactMode)
    controller.toggleMode()
    // Waits a frame, so that the full list can be rendered before its old position is restored.
    if (isCompactMode) requestAnimationFrame(() => restorePosition?.())
  }
  return (
    <div
      className={styles.story}
      data-compact={isCompactMode || undefined}
      data-unfolding={isExpanding || undefined}
      onAnimationEnd={() => setExpanding(false)}
    >
      <MessageListView chunks={chunks} scroller={scroller} />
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
              toggleFocusMode()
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
